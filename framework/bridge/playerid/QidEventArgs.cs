namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The player's id, for games that pass it on in events of their own.</summary>
public sealed record QidEventArgs(string Value);

/// <summary>The player's id has changed.</summary>
public sealed record QidChangedEventArgs(string PreviousValue, string NewValue);
