/*
 * Holds the banner's palette as hex strings, with defaults that can be replaced only while an
 * instance is being created. ConsentBannerStyle reads it through Defaults.Theme.
 */
namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The colours of the consent banner in the studio's own style.</summary>
public sealed class Theme
{
    public string BackgroundColor { get; init; } = "#ffffff";

    /// <summary>
    /// Carries no transparency; ConsentBannerStyle passes that separately as OverlayAlpha.
    /// </summary>
    public string OverlayColor { get; init; } = "#350AAB";

    public string TextColor1 { get; init; } = "#535353";

    public string TextColor2 { get; init; } = "#444444";

    public string TextColor3 { get; init; } = "#989898";

    public string PrimaryButtonBackgroundColor { get; init; } = "#C92A18";

    public string PrimaryButtonTextColor { get; init; } = "#ffffff";

    public string SecondaryButtonBackgroundColor { get; init; } = "#F5F5F5";

    public string SecondaryButtonTextColor { get; init; } = "#3F3F3F";

    public string SwitcherOffColor { get; init; } = "#3E3E3E";

    public string SwitcherOnColor { get; init; } = "#972013";
}
