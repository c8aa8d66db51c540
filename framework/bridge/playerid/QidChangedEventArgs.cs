namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The player's id has changed.</summary>
public sealed record QidChangedEventArgs(string PreviousValue, string NewValue);
