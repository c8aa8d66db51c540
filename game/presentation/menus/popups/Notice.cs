namespace Vrelworks.Orchado;

/// <summary>Something that a popup tells the player, who closes it with a button.</summary>
public sealed record Notice(string Title, string Text)
{
    /// <summary>Shows how much room is meant; none when left out.</summary>
    public IntVector2 Fields { get; init; }

    /// <summary>A picture of Hazel, when she tells it herself. The title is on a ribbon then.</summary>
    public string? Speaker { get; init; }

    /// <summary>What she says about it.</summary>
    public string? Words { get; init; }

    /// <summary>Stands on the button.</summary>
    public string Okay { get; init; } = "okay";

    /// <summary>Whether something went wrong.</summary>
    public bool IsFailure { get; init; }

    /// <summary>Whether it is closed by its button alone.</summary>
    public bool MustBeAnswered { get; init; }

    /// <summary>Runs when the button has closed it.</summary>
    public Action? Then { get; init; }
}
