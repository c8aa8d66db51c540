/*
 * Shows the details of the last banner or full-screen ad, one copyable text field per value. Build
 * creates a section for each ImpressionDataField and registers it in a dictionary, through which
 * later code fills, hides and clears the fields. Each time the page is enabled, the static adType
 * decides which details are fetched, so it must be set before the page is shown. Revenue does not
 * come with those details: it is looked up by impression ID in the stored preferences.
 */
using System.Globalization;
using System.Text;
using Kit;
using Nexo;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads.TestConsole;

/// <summary>Shows the most recently displayed ad and its revenue.</summary>
public sealed class QADEUIImpressionDataManager : Component
{
    /// <summary>
    /// A fixed culture keeps the decimal point the same whatever the language of the device.
    /// </summary>
    private static readonly CultureInfo NumberCulture = CultureInfo.GetCultureInfo("en-US");
    /// <summary>
    /// Filled by Build with an entry for every enum value. SetText indexes it directly and would
    /// throw for a field that has no section.
    /// </summary>
    private readonly Dictionary<ImpressionDataField, TextAndInputSection> _sections = [];
    /// <summary>
    /// Has no ImpressionDataField and so stays out of the dictionary, which means that
    /// ActiveDataFields cannot hide it.
    /// </summary>
    private readonly TextAndInputSection surfaceNameSection = new();
    private SceneObject _versionPanel = null!;

    /// <summary>
    /// The selected kind is static and would otherwise outlive a reset of the static state.
    /// </summary>
    static QADEUIImpressionDataManager() => StaticState.OnReset(static () => adType = AdType.Banner);

    public enum AdType
    {
        Banner = 0,
        FullScreen = 1,
        QuenzaInGame = 2,
    }

    /// <summary>The kind of ad whose impression data is shown.</summary>
    public static AdType adType { get; set; }

    /// <summary>The object to show again when <see cref="OnClosePanel"/> closes this page, or null.</summary>
    public SceneObject? triggerPoint { get; set; }

    /// <summary>The fields of the ad impression to show. If null or empty, all fields are shown.</summary>
    public IReadOnlyList<ImpressionDataField>? ActiveDataFields
    {
        get;
        set
        {
            // Applied at once, so a page that is already open changes too. Before Build has
            // registered sections, the loop in EnableSections has nothing to do.
            field = value;
            EnableSections();
        }
    }

    private static QADEManager? Ads => QADEManager.Instance;

    /// <summary>
    /// Returns to the version panel, whereas OnClosePanel returns to the object in triggerPoint.
    /// </summary>
    public void OnClose()
    {
        _versionPanel.SetActive(true);
        Object.SetActive(false);
    }

    public void OnClosePanel()
    {
        Object.SetActive(false);
        triggerPoint?.SetActive(true);
    }

    public void EnableSections()
    {
        // True for null and for an empty list. With only Revenue in the list, every other
        // registered section is hidden.
        var showsAll = ActiveDataFields is not { Count: > 0 };
        foreach (var (field, section) in _sections)
        {
            section.Show(showsAll || ActiveDataFields!.Contains(field));
        }
    }

    public void SetData(AdImpressionDetails details)
    {
        SetText(ImpressionDataField.ImpressionId, details.impressionId);
        SetText(ImpressionDataField.AdUnitId, details.adUnitId);
        SetText(ImpressionDataField.SlotName, details.slotName);
        SetText(ImpressionDataField.SlotType, details.slotType);
        SetText(ImpressionDataField.CreativeType, details.creativeType);
        SetText(ImpressionDataField.LineItemId, details.lineItemId);
        SetText(ImpressionDataField.CreativeId, details.creativeId);
        SetText(ImpressionDataField.ProviderId, details.providerId);
        SetText(ImpressionDataField.Network, details.network);
        SetText(ImpressionDataField.AttemptDate, details.attemptDate);
        SetText(ImpressionDataField.AdGroupId, details.adGroupId);
        surfaceNameSection.inputField.Text = details.surfaceName ?? "";
        SetRevenueData(details.impressionId);
    }

    public void SetRevenueData(string? impressionId)
    {
        var revenue = RetrieveRevenueData(impressionId);
        if (revenue != null)
        {
            SetRevenueDetails(revenue);
        }
    }

    public void SetRevenueDetails(AdRevenueDetails revenue)
    {
        // Scientific notation keeps the digits of very small amounts: 0.0123 is shown as
        // 1.230000E-002.
        SetText(ImpressionDataField.Revenue, revenue.revenue.ToString("E6", NumberCulture));
        SetText(ImpressionDataField.CurrencyType, revenue.currencyType);
        SetText(ImpressionDataField.CountryCode, revenue.countryCode);
    }

    /// <summary>Returns the revenue of an impression if it was the last banner or the last full-screen ad, otherwise null.</summary>
    public AdRevenueDetails? RetrieveRevenueData(string? impressionId)
    {
        // Every kind other than FullScreen reads the banner entry, QuenzaInGame included.
        var revenueKey = adType == AdType.FullScreen ? Commons.FullScreenRevenueDataKey : Commons.BannerRevenueDataKey;
        var revenueByImpression = Json.Deserialize(Preferences.GetText(revenueKey)) as Dictionary<string, object?>;
        // The null check comes first because a dictionary lookup with a null key throws. If the
        // stored text is not a JSON object, the cast gives null and the comparison with true fails
        // as well, so both cases return null.
        if (impressionId == null || revenueByImpression?.TryGetValue(impressionId, out var revenue) != true)
        {
            return null;
        }

        // Each value in the stored object is itself a string of JSON, so it is parsed a second
        // time.
        return AdJson.ReadOrNull<AdRevenueDetails>(revenue as string);
    }

    public void ClearInputFields()
    {
        foreach (var section in _sections.Values)
        {
            section.inputField.Text = "";
        }
    }

    internal static UiBuilder Build(QADEUIManager console)
    {
        // The version panel is read here once, so the console must have created it before this
        // page is built.
        var view = new QADEUIImpressionDataManager { _versionPanel = console.versionPanel };
        return Ui.ScrollingPage("impression data").With(view).Children(
            [
                Ui.Heading("The last impression"),
                .. Enum.GetValues<ImpressionDataField>().Select(view.BuildSection),
                BuildSection("Surface name", view.surfaceNameSection),
                Ui.DialogButtons(Ui.Button("Close", Styles.Wood).OnClick(view.OnClose)),
            ]);
    }

    protected override void OnEnabled()
    {
        EnableSections();
        // No last impression is fetched for QuenzaInGame, so its fields are cleared just as when
        // no ad has been shown.
        var details = adType switch
        {
            AdType.Banner => Ads?.GetLastBannerImpressionDetails(),
            AdType.FullScreen => Ads?.GetLastFullScreenImpressionDetails(),
            _ => null,
        };
        if (details == null)
        {
            ClearInputFields();
        }
        else
        {
            SetData(details);
        }
    }

    private static SceneObject? BuildSection(string caption, TextAndInputSection section) =>
        Ui.TextEntry(caption, out section.inputField).StoreIn(out section.text);

    private SceneObject? BuildSection(ImpressionDataField field)
    {
        var section = new TextAndInputSection();
        // Registration happens while the page is built; from then on the field can be reached by
        // SetText and EnableSections.
        _sections[field] = section;
        return BuildSection(GetCaption(field), section);
    }

    /// <summary>Splits the name of a field into words: "AdUnitId" becomes "Ad unit id".</summary>
    private static string GetCaption(ImpressionDataField field)
    {
        var caption = new StringBuilder();
        foreach (var character in $"{field}")
        {
            // The length check keeps a space from being put before the first capital, which also
            // stays upper case.
            if (caption.Length > 0 && char.IsUpper(character))
            {
                caption.Append(' ').Append(char.ToLowerInvariant(character));
            }
            else
            {
                caption.Append(character);
            }
        }

        return caption.ToString();
    }

    /// <summary>
    /// Null becomes an empty string, so a missing value overwrites the one from the previous
    /// impression.
    /// </summary>
    private void SetText(ImpressionDataField field, string? text) => _sections[field].inputField.Text = text ?? "";
}
