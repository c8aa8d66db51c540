/*
 * Checks settings, IDs and account types by calling them directly, without signing in. Settings go
 * through a builder that fills in defaults and can copy earlier settings, while IDs are parsed,
 * compared and printed. Bad settings or player IDs do not throw: they log a message and carry on,
 * so the tests read both the resulting value and the LoggedMessages of the test.
 */
using Publisher.Tests.Kernel;
using Quenza.Qdk.Services.Common;
using Xunit;

namespace Publisher.Tests.Services;

public class SettingsAndIdTests : PublisherTestBase
{
    /// <summary>Another URL can be used as well, but causes a warning unless the settings allow it.</summary>
    [Theory]
    [InlineData(null, false, "https://api-staging.quenza.example/", 0)]
    [InlineData("https://api-staging.quenza.example/", false, "https://api-staging.quenza.example/", 0)]
    [InlineData("https://mill.example/", false, "https://mill.example/", 1)]
    [InlineData("https://mill.example/", true, "https://mill.example/", 0)]
    public void TheServiceUrlDependsOnTheEnvironment(string? url, bool allowsCustomUrl, string expectedUrl, int expectedWarningCount)
    {
        // A null URL falls back to the address of the chosen environment, and naming that same
        // address explicitly logs nothing either. A foreign address is used in both cases, and
        // AllowCustomServiceUrl only decides whether a message is logged.
        var settings = new ServicesSettings.Builder
        {
            QuenzaAppId = "1",
            QuenzaServicesEnvironment = QuenzaServicesEnvironment.Staging,
            QuenzaServiceUrl = url,
            AllowCustomServiceUrl = allowsCustomUrl,
        }.Build();
        Assert.Equal(expectedUrl, settings.QuenzaServiceUrl);
        Assert.Equal(expectedWarningCount, LoggedMessages.Length);
    }

    [Fact]
    public void SettingsHaveDefaultValues()
    {
        var settings = new ServicesSettings.Builder { QuenzaAppId = "1" }.Build();
        Assert.Equal(512u, settings.MinimumCompressionLength);
        Assert.Equal(10, settings.ServiceTimeoutTimeSpan.TotalSeconds);
    }

    [Fact]
    public void CopiedSettingsDoNotAllowNullResponses()
    {
        var settings = new ServicesSettings.Builder
        {
            QuenzaAppId = "1",
            AllowNullHttpResponses = true,
            MinimumCompressionLength = null,
        }.Build();
        // MinimumCompressionLength was set to null on purpose: left out, it would be 512, so a
        // null in the copy shows that the value was carried over and not defaulted again.
        var copy = new ServicesSettings.Builder(settings).Build();
        Assert.Equal("1", copy.QuenzaAppId);
        Assert.False(copy.AllowNullHttpResponses);
        Assert.Null(copy.MinimumCompressionLength);
    }

    [Theory]
    [InlineData("9223372036854775807", long.MaxValue, null)]
    [InlineData("9223372036854775808", 0, "unable to parse '9223372036854775808' as long")]
    [InlineData("12x", 0, "unable to parse '12x' as long")]
    [InlineData("-5", 0, "pid > 0")]
    public void APlayerIdMustBePositive(string text, long value, string? expectedLogEnd)
    {
        // Rejected text gives 0 in both types. 9223372036854775807 is the largest long, so one
        // more overflows and is reported like "12x", whereas "-5" parses and then fails the check
        // pid > 0.
        Assert.Equal(value, new Pid(text).Value);
        Assert.Equal(value, new Qid(text).Value);

        // A valid ID must log nothing at all. Without this comparison the check of the ending
        // would pass for it in any case, because it then expects an empty ending.
        var firstMessage = LoggedMessages.FirstOrDefault();
        Assert.Equal(expectedLogEnd == null, firstMessage == null);
        Assert.EndsWith(expectedLogEnd ?? "", firstMessage ?? "", StringComparison.Ordinal);
    }

    [Fact]
    public void PlayerIdsAreComparedByValue()
    {
        Assert.Equal(new Qid(7), new Pid(7).ToQid());
        Assert.True(Pid.FromQid(new Qid(7)) == new Pid(7));
        Assert.True(new Pid(7) < new Pid(8));
    }

    /// <summary>The IDs "", "0" and "1" are invalid and are treated as not set.</summary>
    [Fact]
    public void NetworkUserIdsAreComparedAsText()
    {
        // The order follows character codes, in which "A" (65) comes before "a" (97).
        Assert.True(new Snuid("A") < new Snuid("a"));
        Assert.True(new Snuid("0") == default);
        Assert.Equal("not set", $"{new Snuid("1")}");
        Assert.Equal("not set", $"{new Snuid("")}");
        // "01" has the same numeric value as the invalid "1" but is kept, so an ID must not be
        // turned into a number before it is checked.
        Assert.Equal("01", $"{new Snuid("01")}");
    }

    [Fact]
    public void AnAccountTypeIsConvertedToTextAndBack()
    {
        var text = AccountTypeConverter.ToString(AccountType.MultiType);
        Assert.Equal(AccountType.MultiType, AccountTypeConverter.FromString(text));

        // Unlike a bad player ID, an unknown account type throws, so callers have to expect the
        // exception.
        var error = Assert.Throws<ArgumentException>(static () => AccountTypeConverter.FromString("single"));
        Assert.Equal("Invalid account type string", error.Message);
    }
}
