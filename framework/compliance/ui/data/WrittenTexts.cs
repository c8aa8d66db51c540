namespace Vrelworks.Framework.Services.Compliance.UI;

/// <summary>What the player has written about himself. It outlives the screens, so that nobody has to write it twice.</summary>
public sealed class WrittenTexts
{
    public string Email { get; set; } = "";

    public string Code { get; set; } = "";
}
