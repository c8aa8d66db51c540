/*
 * Checks how loosely typed input becomes typed values with defaults: the consent configuration
 * from a server response, numbers and Booleans from a dictionary, enum names, and the list of ad
 * networks. The tests call the static conversions directly and start no session, so they do not
 * depend on each other.
 */
using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests how the configuration of the ad server is read.</summary>
public sealed class AdConfigurationTests : AdTestBase
{
    /// <summary>A valid configuration without the two closing braces, so that a test can add further values.</summary>
    private const string ConfigurationStart =
        """{"cmp_mapping_a":"one","cmp_ad_consent":{"cmp_vendor":" UserCentrics ","cmp_enable":true,"cmp_reprompt":false""";

    /// <summary>An invalid value is ignored. If a required value is missing, the whole configuration is ignored.</summary>
    [Theory]
    [InlineData(ConfigurationStart + "}}", Implementation.Usercentrics, true, 1)]
    [InlineData(ConfigurationStart + ",\"cmp_enable\":\"true\"}}", Implementation.Usercentrics, false, 1)]
    [InlineData(ConfigurationStart + ",\"cmp_vendor\":\"other\"}}", Implementation.Quenza, true, 1)]
    [InlineData(ConfigurationStart + "},\"cmp_mapping_b\":2}", Implementation.Usercentrics, true, 1)]
    [InlineData(ConfigurationStart + ",\"cmp_last_updated_ts\":1700000000000000}}", Implementation.Usercentrics, true, 1)]
    [InlineData("""{"cmp_mapping_a":"one","cmp_ad_consent":{"cmp_vendor":"usercentrics"}}""", Implementation.Quenza, false, 0)]
    [InlineData("""{"cmp_mapping_a":"one","cmp_ad_consent":"usercentrics"}""", Implementation.Quenza, false, 0)]
    [InlineData("[]", Implementation.Quenza, false, 0)]
    [InlineData("<html>", Implementation.Quenza, false, 0)]
    public void AnInvalidConsentConfigurationFallsBackToDefaults(
        string response, Implementation expectedVendor, bool isEnabled, int expectedMappingCount)
    {
        // In the rows that repeat a key, the later value counts. The string "true" is not a JSON
        // Boolean, so it turns Enabled off, and "other" replaces the known vendor. The first row
        // shows that spaces and case in the vendor are ignored. Without cmp_enable, even the valid
        // mapping is dropped.
        var configuration = AdEntityMapper.FromResponseToConsentManagementConfiguration(new GetConfigResponse(response));
        Assert.Equal(expectedVendor, configuration.Vendor);
        Assert.Equal(isEnabled, configuration.Enabled);
        // Missing mappings count as 0, so a null collection and an empty one both pass.
        Assert.Equal(expectedMappingCount, configuration.DpsMappings?.Count ?? 0);
    }

    /// <summary>The delays in seconds are Fibonacci numbers.</summary>
    [Fact]
    public void RetryDelaysIncrease() =>
        Assert.Equal([1, 1, 2, 3, 5, 8, 13], Enumerable.Range(0, 7).Select(BaseAdEngineRequest.GetFibonacciBackoffDelay));

    [Fact]
    public void ValuesThatCannotBeConvertedAreReplacedByTheDefault()
    {
        var values = new Dictionary<string, object?>
        {
            ["2.5"] = 2.5,
            ["3.5"] = 3.5,
            ["too large"] = 1e20,
            ["null"] = null,
            ["2"] = 2L,
            ["TRUE with spaces"] = " TRUE ",
            ["yes"] = "yes",
        };

        // Halves are rounded to the nearest even number.
        Assert.Equal(2, CollectionUtil.GetInt(values, "2.5", defaultValue: 7));
        // Together with 2.5 this rules out other rounding: always rounding up would give 3 and 4,
        // truncating 2 and 3.
        Assert.Equal(4, CollectionUtil.GetInt(values, "3.5", defaultValue: 7));
        // 1e20 is beyond the range of int and must give the default, not an overflowed number.
        Assert.Equal(7, CollectionUtil.GetInt(values, "too large", defaultValue: 7));
        Assert.Equal(7, CollectionUtil.GetInt(values, "null", defaultValue: 7));

        // The default is false here, so a true result can only come from the stored value: a
        // number other than 0 or 1 also counts as true.
        Assert.True(CollectionUtil.GetBool(values, "2", defaultValue: false));
        Assert.True(CollectionUtil.GetBool(values, "TRUE with spaces", defaultValue: false));
        Assert.False(CollectionUtil.GetBool(values, "yes", defaultValue: false));
    }

    /// <summary>
    /// Case does not matter for names. .NET's own enum parsing accepts any number in range, so "77"
    /// checks that a number without a defined name is rejected.
    /// </summary>
    [Theory]
    [InlineData("GAM", SDK.gam)]
    [InlineData("77", SDK.unknown)]
    public void UndefinedEnumValuesAreReplacedByTheDefault(string text, SDK expectedSdk) =>
        Assert.Equal(expectedSdk, EnumUtil.ToEnum(text, defaultValue: SDK.unknown));

    /// <summary>If a network occurs several times, its last state is used. Malformed JSON has no result.</summary>
    [Theory]
    [InlineData("applovin:ready;admob:late:why;;other;admob:ready", "applovin=ready admob=ready other=")]
    [InlineData("Unset", "")]
    public void AdNetworksAreParsedWithTheirState(string networks, string expected)
    {
        var result = QadeInitializedResult.CreateFromJson($$"""{"Networks":"{{networks}}"}""")!;
        // In the first row, admob keeps its second place but takes the later state "ready", the
        // empty entry between the semicolons adds nothing, and "other" has an empty state.
        Assert.Equal(expected, string.Join(' ', result.NetworkDict.Select(static entry => $"{entry.Key}={entry.Value}")));
        Assert.Null(QadeInitializedResult.CreateFromJson("{"));
    }
}
