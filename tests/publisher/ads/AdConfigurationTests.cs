using Quenza.Ads;
using Xunit;

namespace Publisher.Tests.Ads;

/// <summary>Tests how the configuration of the ad server is read.</summary>
public sealed class AdConfigurationTests : AdTestBase
{
    private const string ValidConfiguration = "{\"cmp_mapping_a\":\"one\",\"cmp_ad_consent\":{\"cmp_vendor\":\" UserCentrics \",\"cmp_enable\":true,\"cmp_reprompt\":false";

    [Theory]
    [InlineData(ValidConfiguration + "}}", "Usercentrics True 1")]
    [InlineData(ValidConfiguration + ",\"cmp_enable\":\"true\"}}", "Usercentrics False 1")]
    [InlineData(ValidConfiguration + ",\"cmp_vendor\":\"other\"}}", "Quenza True 1")]
    [InlineData(ValidConfiguration + "},\"cmp_mapping_b\":2}", "Usercentrics True 1")]
    [InlineData(ValidConfiguration + ",\"cmp_last_updated_ts\":1700000000000000}}", "Usercentrics True 1")]
    [InlineData("{\"cmp_mapping_a\":\"one\",\"cmp_ad_consent\":{\"cmp_vendor\":\"usercentrics\"}}", "Quenza False 0")]
    [InlineData("{\"cmp_mapping_a\":\"one\",\"cmp_ad_consent\":\"usercentrics\"}", "Quenza False 0")]
    [InlineData("[]", "Quenza False 0")]
    [InlineData("<html>", "Quenza False 0")]
    public void AnInvalidConsentConfigurationFallsBackToDefaults(string response, string expected)
    {
        var configuration = AdEntityMapper.FromResponseToConsentManagementConfiguration(new GetConfigResponse(response));
        Assert.Equal(expected, $"{configuration.Vendor} {configuration.Enabled} {configuration.DpsMappings?.Count ?? 0}");
    }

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
        Assert.Equal(4, CollectionUtil.GetInt(values, "3.5", defaultValue: 7));
        Assert.Equal(7, CollectionUtil.GetInt(values, "too large", defaultValue: 7));
        Assert.Equal(7, CollectionUtil.GetInt(values, "null", defaultValue: 7));

        Assert.True(CollectionUtil.GetBool(values, "2", defaultValue: false));
        Assert.True(CollectionUtil.GetBool(values, "TRUE with spaces", defaultValue: false));
        Assert.False(CollectionUtil.GetBool(values, "yes", defaultValue: false));
    }

    [Theory]
    [InlineData("GAM", SDK.gam)]
    [InlineData("77", SDK.unknown)]
    public void UndefinedEnumValuesAreReplacedByTheDefault(string text, SDK expectedSdk) =>
        Assert.Equal(expectedSdk, EnumUtil.ToEnum(text, defaultValue: SDK.unknown));

    [Theory]
    [InlineData("applovin:ready;admob:late:why;;other;admob:ready", "applovin=ready admob=ready other=")]
    [InlineData("Unset", "")]
    public void AdNetworksAreParsedWithTheirState(string networks, string expected)
    {
        var result = QadeInitializedResult.CreateFromJson($$"""{"Networks":"{{networks}}"}""")!;
        Assert.Equal(expected, string.Join(' ', result.NetworkDict.Select(static entry => $"{entry.Key}={entry.Value}")));
        Assert.Null(QadeInitializedResult.CreateFromJson("{"));
    }
}
