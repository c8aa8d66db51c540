using Backend;
using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests the age gate, which players in the United Kingdom must pass.</summary>
public sealed class AgeGateTests : ComplianceTest
{
    private const string TooYoungMessage = "We're Sorry";
    private const string ValidAgeRanges = "[[0,12],[13,15],[16,17],[18,null]]";

    /// <summary>The time after which players can correct their age.</summary>
    private static readonly TimeSpan Cooldown = TimeSpan.FromMinutes(1);

    public AgeGateTests()
    {
        SetExperiment("all_games_ua_compliance", "CMP_UK", new { isUK = "true" });
        ConfigureAgeGate(ValidAgeRanges);
    }

    [Fact]
    public void AChildCanCorrectTheirAgeAfterTheCooldown() => AssertAgeCanBeCorrected(ValidAgeRanges);

    [Theory]
    [InlineData("[[0,12],[\"x\",15],[18,null]]")]
    [InlineData("nonsense")]
    [InlineData(null)]
    public void TheAgeGateHasDefaultAgeRangesIfItsSettingsAreDamagedOrMissing(string? ageRanges) => AssertAgeCanBeCorrected(ageRanges);

    [Fact]
    public void AChildIsBlockedEvenAfterAnOfflineRestart()
    {
        StartCompliance();
        AcceptTermsDialog();
        Tap("0-12");

        // The device stores that the age gate applies to this player.
        Assert.True(Storage.GetBool("ukaadc_age_is_subject", false));
        Assert.True(Storage.GetBool("ukaadc_age_was_subject", false));
        Tap("CONTINUE");
        Assert.Equal("0-12", Storage.GetString("ukaadc_age", null));

        RestartGame();
        Reachability.IsForcedOffline = true;
        StartCompliance();

        // After this time, the start no longer waits for any server.
        Host.Run(20);
        Assert.False(Compliance.IsAllResolved);
        Assert.True(Compliance.IsGameBlocked);
        Assert.True(Compliance.IsWaitingForPlayer);
        Assert.False(IsTextVisible("UPDATE AGE"));
    }

    /// <summary>The child entered their age in an earlier session. Now, the backend no longer says which laws apply to them.</summary>
    [Fact]
    public void AChildStaysBlockedIfTheRegionIsUnknown()
    {
        Storage.SetBool("ukaadc_age_is_subject", true, flush: true);
        Storage.SetString("ukaadc_age", "0-12", flush: true);
        Backend.Records<object>("experiments").Remove("all_games_ua_compliance");
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => IsTextVisible(TooYoungMessage));
    }

    /// <summary>The player entered their age while the clock was five years ahead, and has corrected the clock since.</summary>
    [Fact]
    public void AWrongClockDoesNotBlockThePlayerForYears()
    {
        Storage.SetString("ukaadc_age", "0-12", flush: true);
        Storage.SetLong("ukaadc_age_entry_date", new DateTimeOffset(Clock.UtcNow.AddYears(5)).ToUnixTimeSeconds(), flush: true);
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => IsTextVisible(TooYoungMessage));
        Assert.False(IsTextVisible("UPDATE AGE"));
        Host.PauseFor(2 * Cooldown);
        Tap("UPDATE AGE");
    }

    [Fact]
    public void TheStartWaitsForAnAccountDeletionAtTheAgeGate()
    {
        DeleteAccountAtAgeGate(FaultKind.Silent);

        // The start waits only ten seconds for responses to other requests.
        Host.Run(15);
        Assert.True(Compliance.IsWaitingForPlayer);
    }

    [Fact]
    public void APlayerStaysAtTheAgeGateIfTheDeletionFails()
    {
        DeleteAccountAtAgeGate(FaultKind.Refusing);
        Tap("OK");
        WaitFor(() => IsTextVisible(TooYoungMessage));
    }

    /// <summary>Elements that are not arrays are skipped.</summary>
    [Theory]
    [InlineData("[5,[18,null]]", "[18+]", true)]
    [InlineData("[[0,12],[\"x\",15],[18,null]]", "[0-12]", false)]
    [InlineData("[[0,12],[13]]", "[0-12]", false)]
    [InlineData("18+", "[]", false)]
    public void AgeRangesAreReadUpToTheFirstDamagedOne(string json, string expectedRanges, bool isSuccessful)
    {
        var ranges = new PallixUKAADCConfig.AgeRanges();
        Assert.Equal(isSuccessful ? ranges : null, ranges.FromJson(json));
        Assert.Equal(expectedRanges, ranges.ToString());
    }

    /// <summary>An invalid text has no expected ages. The last one is "13-15" in Devanagari digits.</summary>
    [Theory]
    [InlineData("13-15", 13, 15)]
    [InlineData("18+", 18, null)]
    [InlineData("18-", null, null)]
    [InlineData("+18", null, null)]
    [InlineData("18+\n", null, null)]
    [InlineData("99999999999-1", null, null)]
    [InlineData("१३-१५", null, null)]
    public void OnlyValidTextsAreReadAsAgeRanges(string text, int? expectedMinAge, int? expectedMaxAge)
    {
        var expectedRange = expectedMinAge == null ? null : new PallixUKAADCConfig.AgeRange(expectedMinAge.Value, expectedMaxAge);
        Assert.Equal(expectedRange, PallixUKAADCConfig.AgeRange.FromString(text));
    }

    /// <summary>Configures a minimum age of 13 and the <see cref="Cooldown"/>.</summary>
    private void ConfigureAgeGate(string? ageRanges) => SetExperiment(
        "regional_age_gate", "UK_AADC_Gate", new { min_age = "13", cooldown = $"{Cooldown.TotalSeconds}", ranges = ageRanges });

    private void ChooseAge(string ageRange)
    {
        Tap(ageRange);
        Tap("CONTINUE");
    }

    /// <summary>Checks that a player who has entered the age of a child can correct it after the cooldown.</summary>
    private void AssertAgeCanBeCorrected(string? ageRanges)
    {
        ConfigureAgeGate(ageRanges);
        StartCompliance();
        AcceptTermsDialog();
        Assert.False(Compliance.IsAllResolved);
        ChooseAge("0-12");
        WaitFor(() => IsTextVisible(TooYoungMessage));
        Assert.False(IsTextVisible("UPDATE AGE"));

        // The default settings, which replace damaged ones, have a cooldown of one day.
        Host.PauseFor(TimeSpan.FromDays(2));
        Tap("UPDATE AGE");
        ChooseAge("18+");
        WaitFor(() => Compliance.IsAllResolved);
        WaitFor(() => Storage.GetBool("ukaadc_age_synced", false));
        Assert.True(Compliance.IsAgeGateVerified);
    }

    /// <summary>Starts the game for a child who is too young, and requests the deletion of their account.</summary>
    /// <param name="fault">How the request fails.</param>
    private void DeleteAccountAtAgeGate(FaultKind fault)
    {
        Storage.SetString("ukaadc_age", "0-12", flush: true);
        AddFault(fault, "/personal-data/delete");
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => IsTextVisible(TooYoungMessage));
        DialogLinkHandler.ProcessLinkId("ageGateDeleteAccountLink", sender: null);
        Tap("YES");
        Tap("YES");
    }
}
