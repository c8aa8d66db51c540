namespace Vrelworks.Orchado;

/// <summary>The content of a dialog that informs the player and has one button.</summary>
public sealed record Notice(string Title, string Text)
{
    /// <summary>
    /// The width and height of the free area that an item needs, in tiles. The dialog shows this area as a grid, unless it is zero.
    /// </summary>
    public IntVector2 RequiredArea { get; init; }

    /// <summary>
    /// The name of the sprite that shows the guide Hazel, or null to leave her out. If she is shown, the title is on a ribbon.
    /// </summary>
    public string? SpeakerSprite { get; init; }

    /// <summary>The text that the guide Hazel says, or null if she says nothing.</summary>
    public string? SpeakerText { get; init; }

    public string ButtonText { get; init; } = "okay";

    /// <summary>Whether the dialog reports an error.</summary>
    public bool IsFailure { get; init; }

    /// <summary>Whether the dialog has no close button, so that only its main button closes it.</summary>
    public bool HidesCloseButton { get; init; }

    /// <summary>Called after the button has closed the dialog.</summary>
    public Action? OnClosed { get; init; }
}
