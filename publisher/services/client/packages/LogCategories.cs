namespace Quenza.Qdk.Services.Common;

/// <summary>The category under which the helpers of the services log.</summary>
public sealed class ServiceUtilsLog;

/// <summary>The category of jobs that are kept in files.</summary>
public sealed class FileJobStorageLog;

/// <summary>The category of jobs that are kept in preferences.</summary>
public sealed class PreferencesJobStorageLog;
