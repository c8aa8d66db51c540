using Defaults = Vrelworks.Framework.Services.Compliance.CMPServiceConsts.Usercentrics;

namespace Vrelworks.Framework.Services.Compliance;

public enum BannerLayout
{
    PopupCenter,
}

public enum BannerAnswer
{
    AcceptAll,
    DenyAll,
    Save,
}

/// <param name="Color">None leaves the platform's own.</param>
public sealed record BannerText(int Size, string? Color, bool IsCentred, string? LinkColor = null, bool AreLinksUnderlined = false);

public sealed record BannerButton(BannerAnswer Answer, string TextColor, string BackgroundColor, int TextSize, int CornerRadius, bool IsAllCaps);

/// <summary>What holds for all screens. What is not named here stays as it is configured at the platform.</summary>
public sealed record BannerGeneralStyle(bool IsSystemBackButtonDisabled, string StatusBarColor, bool IsWindowFullscreen);

/// <summary>What holds for the one question about all companies.</summary>
/// <param name="Buttons">By their rows.</param>
public sealed record BannerFirstLayerStyle(
    BannerLayout Layout,
    string HeaderImageUrl,
    BannerText Title,
    BannerText Message,
    string BackgroundColor,
    int CornerRadius,
    string OverlayColor,
    float OverlayAlpha,
    IReadOnlyList<IReadOnlyList<BannerButton>> Buttons);

/// <summary>
/// Builds the studio's own look of the consent platform's question, for games that want it instead of the look configured there. None does
/// so far: <see cref="Defaults.UseCustomTheme"/>.
/// </summary>
public static class BannerStyle
{
    public static BannerGeneralStyle CreateGeneralStyle() => new(true, Defaults.Theme.BackgroundColor, true);

    public static BannerFirstLayerStyle CreateFirstLayerStyle() => new(
        BannerLayout.PopupCenter,
        Defaults.QuenzaLogoUrl,
        new BannerText(20, Defaults.Theme.TextColor2, IsCentred: true),
        new BannerText(12, Defaults.Theme.TextColor1, IsCentred: false, Defaults.Theme.TextColor2, AreLinksUnderlined: true),
        Defaults.Theme.BackgroundColor,
        30,
        Defaults.Theme.OverlayColor,
        0.5f,
        CreateButtons());

    public static IReadOnlyList<IReadOnlyList<BannerButton>> CreateButtons()
    {
        var theme = Defaults.Theme;
        return
        [
            [Create(BannerAnswer.AcceptAll, true), Create(BannerAnswer.DenyAll, true)],
            [Create(BannerAnswer.Save, false)],
        ];

        BannerButton Create(BannerAnswer answer, bool isPrimary) => new(
            answer,
            isPrimary ? theme.PrimaryButtonTextColor : theme.SecondaryButtonTextColor,
            isPrimary ? theme.PrimaryButtonBackgroundColor : theme.SecondaryButtonBackgroundColor,
            13,
            12,
            IsAllCaps: false);
    }
}
