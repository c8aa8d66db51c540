using Kit;
using Nexo;

namespace Quenza.Ads.TestConsole;

/// <summary>The impression data fields, in display order.</summary>
public enum ImpressionDataField
{
    ImpressionId = 0,
    AdUnitId = 1,
    SlotName = 2,
    SlotType = 3,
    CreativeType = 4,
    LineItemId = 5,
    CreativeId = 6,
    ProviderId = 7,
    Network = 8,
    AttemptDate = 9,
    AdGroupId = 10,
    Revenue = 11,
    CurrencyType = 12,
    CountryCode = 13,
}

/// <summary>A caption and a text field, from which testers can copy the value.</summary>
public sealed class TextAndInputSection
{
    public SceneObject text = null!;
    public TextField inputField = null!;

    public void Show(bool isShown) => text.SetActive(isShown);
}
