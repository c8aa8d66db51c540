namespace Quenza.Qdk.Services.Common;

/// <summary>The log category of <see cref="ServiceUtils"/>.</summary>
public sealed class ServiceUtilsLog;

/// <summary>The log category for jobs stored in files.</summary>
public sealed class FileJobStorageLog;

/// <summary>The log category for jobs stored in preferences.</summary>
public sealed class PreferencesJobStorageLog;
