using System.Globalization;
using Kit;
using Nexo;
using Quenza.Core.JsonUtil;

namespace Quenza.Ads.TestConsole;

/// <summary>Shows the last ad that was seen, and what it has earned.</summary>
public sealed class QADEUIImpressionDataManager : Component
{
    private static readonly CultureInfo Numbers = CultureInfo.GetCultureInfo("en-US");
    private readonly Dictionary<ImpressionDataField, TextAndInputSection> _sections = [];
    private readonly TextAndInputSection surfaceNameSection = new();
    private SceneObject _versionPanel = null!;

    static QADEUIImpressionDataManager() => ProcessState.OnReset(static () => adType = AdType.Banner);

    public enum AdType
    {
        Banner = 0,
        FullScreen = 1,
        QuenzaInGame = 2,
    }

    /// <summary>The kind of advertisement of which the last one is shown.</summary>
    public static AdType adType { get; set; }

    /// <summary>Shown again, if there is one, when the view closes by <see cref="OnClosePanel"/>.</summary>
    public SceneObject? triggerPoint { get; set; }

    /// <summary>The values to be shown; all when there are none.</summary>
    public IReadOnlyList<ImpressionDataField>? ActiveDataFields
    {
        get;
        set
        {
            field = value;
            EnableSections();
        }
    }

    private static QADEManager? Ads => QADEManager.Instance;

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
        foreach (var (field, section) in _sections)
        {
            section.Show(ActiveDataFields is not { Count: > 0 } || ActiveDataFields.Contains(field));
        }
    }

    public void SetData(AdImpressionDetails details)
    {
        Write(ImpressionDataField.ImpressionId, details.impressionId);
        Write(ImpressionDataField.AdUnitId, details.adUnitId);
        Write(ImpressionDataField.SlotName, details.slotName);
        Write(ImpressionDataField.SlotType, details.slotType);
        Write(ImpressionDataField.CreativeType, details.creativeType);
        Write(ImpressionDataField.LineItemId, details.lineItemId);
        Write(ImpressionDataField.CreativeId, details.creativeId);
        Write(ImpressionDataField.ProviderId, details.providerId);
        Write(ImpressionDataField.Network, details.network);
        Write(ImpressionDataField.AttemptDate, details.attemptDate);
        Write(ImpressionDataField.AdGroupId, details.adGroupId);
        surfaceNameSection.inputField.Text = details.surfaceName ?? "";
        SetRevenueData(details.impressionId);
    }

    public void SetRevenueData(string? impressionId)
    {
        if (RetrieveRevenueData(impressionId) is { } revenue)
        {
            SetRevenueDetails(revenue);
        }
    }

    public void SetRevenueDetails(AdRevenueDetails revenue)
    {
        Write(ImpressionDataField.Revenue, revenue.revenue.ToString("E6", Numbers));
        Write(ImpressionDataField.CurrencyType, revenue.currencyType);
        Write(ImpressionDataField.CountryCode, revenue.countryCode);
    }

    /// <summary>What an impression has earned, as long as it is the last one of its kind.</summary>
    public AdRevenueDetails? RetrieveRevenueData(string? impressionId)
    {
        var stored = Preferences.GetText(adType == AdType.FullScreen ? Commons.FullScreenRevenueDataKey : Commons.BannerRevenueDataKey);
        return impressionId != null && Json.Deserialize(stored) is Dictionary<string, object?> known && known.TryGetValue(impressionId, out var revenue)
            ? AdRecord.ReadOrNone<AdRevenueDetails>(revenue as string)
            : null;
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
        var view = new QADEUIImpressionDataManager { _versionPanel = console.versionPanel };
        return Ui.LongSheet("impression data").With(view).Children(
            [
                Ui.Heading("The last impression"),
                .. Enum.GetValues<ImpressionDataField>().Select(view.Section),
                Section("Surface name", view.surfaceNameSection),
                Ui.Answers(Ui.Button("Close", Styles.Wood).OnClick(view.OnClose)),
            ]);
    }

    protected override void OnEnabled()
    {
        EnableSections();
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

    private static SceneObject? Section(string caption, TextAndInputSection section) => Ui.Entry(caption, out section.inputField).Out(out section.text);

    private SceneObject? Section(ImpressionDataField field)
    {
        // "AdUnitId" becomes "Ad unit id".
        var words = string.Concat($"{field}".Select(static (letter, place) => place > 0 && char.IsUpper(letter) ? $" {char.ToLowerInvariant(letter)}" : $"{letter}"));
        return Section(words, _sections[field] = new TextAndInputSection());
    }

    private void Write(ImpressionDataField field, string? text) => _sections[field].inputField.Text = text ?? "";
}
