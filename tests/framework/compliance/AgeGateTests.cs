using Backend;
using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance;

public sealed class AgeGateTests : ComplianceTest
{
    public AgeGateTests() => Set("all_games_ua_compliance", "CMP_UK", new { isUK = "true" });

    [Theory]
    [InlineData("[[0,12],[13,15],[16,17],[18,null]]")]
    [InlineData("[[0,12],[\"x\",15],[18,null]]")]
    [InlineData("nonsense")]
    [InlineData(null)]
    public void AChildIsHeldAlsoAfterARestartWithoutANetwork(string? ranges)
    {
        Set("regional_age_gate", "UK_AADC_Gate", new { min_age = "13", cooldown = "60", ranges });
        Begin();
        Tap("ACCEPT");
        Assert.False(Compliance.IsAllResolved);
        Tap("0-12");
        Assert.Equal((true, true), (Store.GetBool("ukaadc_age_is_subject", false), Store.GetBool("ukaadc_age_was_subject", false)));
        Tap("CONTINUE");
        Assert.Equal("0-12", Store.GetString("ukaadc_age", null));

        Restart();
        Reachability.IsDisconnected = true;
        Begin();
        Host.Run(20);
        Assert.Equal((false, true, true), (Compliance.IsAllResolved, Compliance.IsGameBlocked, Compliance.IsWaitingForPlayer));
        Assert.False(Sees("UPDATE AGE"));

        Reachability.IsDisconnected = false;
        Host.PauseFor(TimeSpan.FromDays(2));
        Tap("UPDATE AGE");
        Tap("18+");
        Tap("CONTINUE");
        Await(() => Compliance.IsAllResolved);
        Await(() => Store.GetBool("ukaadc_age_synced", false));
        Assert.True(Compliance.IsAgeGateVerified);
    }

    [Fact]
    public void AChildIsHeldAlsoWhenNobodySaysAnyMoreWhereHeLives()
    {
        Store.SetBool("ukaadc_age_is_subject", true, true);
        Store.SetString("ukaadc_age", "0-12", true);
        World.Records<object>("experiments").Remove("all_games_ua_compliance");
        Begin();
        Tap("ACCEPT");
        Await(() => Sees("We're Sorry"));
    }

    [Fact]
    public void AClockThatWasWrongHoldsNobodyForYears()
    {
        Set("regional_age_gate", "UK_AADC_Gate", new { min_age = "13", cooldown = "60", ranges = "[[0,12],[13,15],[16,17],[18,null]]" });
        Store.SetString("ukaadc_age", "0-12", true);
        Store.SetLong("ukaadc_age_entry_date", new DateTimeOffset(Clock.UtcNow.AddYears(5)).ToUnixTimeSeconds(), true);
        Begin();
        Tap("ACCEPT");
        Await(() => Sees("We're Sorry"));
        Assert.False(Sees("UPDATE AGE"));
        Host.PauseFor(TimeSpan.FromMinutes(2));
        Tap("UPDATE AGE");
    }

    [Fact]
    public void TheStartWaitsWhileAnAccountIsBeingDeletedAtTheGate()
    {
        DeleteAtGate(FaultKind.Silent);
        Host.Run(15);
        Assert.True(Compliance.IsWaitingForPlayer);
    }

    [Fact]
    public void WhoseAccountCannotBeDeletedStaysAtTheGate()
    {
        DeleteAtGate(FaultKind.Refusing);
        Tap("OK");
        Await(() => Sees("We're Sorry"));
    }

    [Theory]
    [InlineData("[5,[18,null]]", "[18+]", true)]
    [InlineData("[[0,12],[\"x\",15],[18,null]]", "[0-12]", false)]
    [InlineData("[[0,12],[13]]", "[0-12]", false)]
    [InlineData("18+", "[]", false)]
    public void RangesAreTakenUpToTheFirstDamagedOne(string json, string expected, bool isWhole)
    {
        var ranges = new PallixUKAADCConfig.AgeRanges();
        Assert.Equal(isWhole ? ranges : null, ranges.FromJson(json));
        Assert.Equal(expected, ranges.ToString());
    }

    [Theory]
    [InlineData("13-15", 13, 15)]
    [InlineData("18+", 18, null)]
    [InlineData("18-", null, null)]
    [InlineData("+18", null, null)]
    [InlineData("18+\n", null, null)]
    [InlineData("99999999999-1", null, null)]
    [InlineData("१३-१५", null, null)]
    public void OnlyRangesAreReadAsRanges(string text, int? least, int? most) =>
        Assert.Equal(least == null ? null : new PallixUKAADCConfig.AgeRange(least.Value, most), PallixUKAADCConfig.AgeRange.FromString(text));

    private void DeleteAtGate(FaultKind fault)
    {
        Store.SetString("ukaadc_age", "0-12", true);
        Fail(fault, "/personal-data/delete");
        Begin();
        Tap("ACCEPT");
        Await(() => Sees("We're Sorry"));
        DialogLinkHandler.ProcessLinkId("ageGateDeleteAccountLink", null);
        Tap("YES");
        Tap("YES");
    }
}
