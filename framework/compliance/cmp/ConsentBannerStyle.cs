using Defaults = Vrelworks.Framework.Services.Compliance.CMPServiceConsts.Usercentrics;

namespace Vrelworks.Framework.Services.Compliance;

/// <summary>The position of the consent banner on the screen.</summary>
public enum ConsentBannerLayout
{
    PopupCenter,
}

/// <summary>The actions that a button in the consent banner can trigger.</summary>
public enum ConsentBannerAction
{
    AcceptAll,
    DenyAll,
    Save,
}

/// <summary>The text style of an element in the consent banner.</summary>
/// <param name="Color">Null means the colour that is configured on the consent platform.</param>
public sealed record ConsentBannerTextStyle(
    int Size, string? Color, bool IsCentred, string? LinkColor = null, bool AreLinksUnderlined = false);

/// <summary>The action and style of a button in the consent banner.</summary>
public sealed record ConsentBannerButton(
    ConsentBannerAction Action, string TextColor, string BackgroundColor, int TextSize, int CornerRadius, bool IsAllCaps);

/// <summary>The style of all screens of the consent platform. Everything else is configured on the platform itself.</summary>
public sealed record ConsentBannerGeneralStyle(bool IsSystemBackButtonDisabled, string StatusBarColor, bool IsWindowFullscreen);

/// <summary>The style of the first screen of the consent platform, which asks for consent to all services at once.</summary>
/// <param name="Buttons">The buttons, as a list of rows.</param>
public sealed record ConsentBannerFirstLayerStyle(
    ConsentBannerLayout Layout,
    string HeaderImageUrl,
    ConsentBannerTextStyle Title,
    ConsentBannerTextStyle Message,
    string BackgroundColor,
    int CornerRadius,
    string OverlayColor,
    float OverlayAlpha,
    IReadOnlyList<IReadOnlyList<ConsentBannerButton>> Buttons);

/// <summary>
/// Creates the studio's own style for the consent banner, which replaces the style that is configured on the consent platform.
/// </summary>
/// <remarks>No game uses it yet, see <see cref="Defaults.UseCustomTheme"/>.</remarks>
public static class ConsentBannerStyle
{
    public static ConsentBannerGeneralStyle CreateGeneralStyle() =>
        new(IsSystemBackButtonDisabled: true, Defaults.Theme.BackgroundColor, IsWindowFullscreen: true);

    public static ConsentBannerFirstLayerStyle CreateFirstLayerStyle() => new(
        ConsentBannerLayout.PopupCenter,
        Defaults.QuenzaLogoUrl,
        new ConsentBannerTextStyle(Size: 20, Defaults.Theme.TextColor2, IsCentred: true),
        new ConsentBannerTextStyle(
            Size: 12, Defaults.Theme.TextColor1, IsCentred: false, Defaults.Theme.TextColor2, AreLinksUnderlined: true),
        Defaults.Theme.BackgroundColor,
        CornerRadius: 30,
        Defaults.Theme.OverlayColor,
        OverlayAlpha: 0.5f,
        CreateButtons());

    /// <summary>Creates the buttons of the consent banner, as a list of rows.</summary>
    public static IReadOnlyList<IReadOnlyList<ConsentBannerButton>> CreateButtons()
    {
        var theme = Defaults.Theme;
        return
        [
            [CreateButton(ConsentBannerAction.AcceptAll, isPrimary: true), CreateButton(ConsentBannerAction.DenyAll, isPrimary: true)],
            [CreateButton(ConsentBannerAction.Save, isPrimary: false)],
        ];

        ConsentBannerButton CreateButton(ConsentBannerAction action, bool isPrimary) => new(
            action,
            isPrimary ? theme.PrimaryButtonTextColor : theme.SecondaryButtonTextColor,
            isPrimary ? theme.PrimaryButtonBackgroundColor : theme.SecondaryButtonBackgroundColor,
            TextSize: 13,
            CornerRadius: 12,
            IsAllCaps: false);
    }
}
