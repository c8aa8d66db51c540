namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Event arguments for games that raise events with the player's ID.</summary>
public sealed class QidEventArgs(string value) : EventArgs
{
    public string Value => value;
}

/// <summary>The player's previous and new publisher ID (QID).</summary>
public sealed class QidChangedEventArgs(string previousValue, string newValue) : EventArgs
{
    public string PreviousValue => previousValue;

    public string NewValue => newValue;
}
