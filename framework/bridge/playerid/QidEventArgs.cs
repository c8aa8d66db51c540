namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The player's id, for games that pass it on in events of their own.</summary>
public sealed class QidEventArgs(string value) : EventArgs
{
    public string Value => value;
}

/// <summary>The player's id has changed.</summary>
public sealed class QidChangedEventArgs(string previousValue, string newValue) : EventArgs
{
    public string PreviousValue => previousValue;

    public string NewValue => newValue;
}
