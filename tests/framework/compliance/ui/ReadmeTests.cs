/*
 * Runs the README's example notice through the compliance services and checks that it appears a
 * single time. The test first accepts the terms and waits until everything is resolved, then shows
 * the notice, closes it and asks for it again. A second test compares the README's examples with
 * the code, so NeighbourNotice and the README must be changed together.
 */
using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance.UI;

/// <summary>Tests the example in the README, which must be identical to the code here.</summary>
public sealed class ReadmeTests : ComplianceTest
{
    [Fact]
    public void TheNoticeIsShownOnce()
    {
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        Compliance.ShowPolicyChangeNoticePopup(new NeighbourNotice());
        Tap("visit your farm");
        Host.PressKeys(Key.Escape);
        Host.Run(1);
        Assert.False(IsTextVisible("visit your farm"));
        // A new instance has no memory of the first one. It stays hidden because both return the
        // same persistency keys, under which the first display was stored.
        Compliance.ShowPolicyChangeNoticePopup(new NeighbourNotice());
        Host.Run(1);
        Assert.False(IsTextVisible("visit your farm"));
    }

    [Fact]
    public void TheReadmeContainsThisNotice() => Assert.DoesNotContain(
        ReadmeExamples.FindMissing("../../../../framework/compliance/ui/README.md"),
        static example => example.Contains("Notice", StringComparison.Ordinal));

    /// <summary>Tells the player that neighbours can visit the farm.</summary>
    public sealed class NeighbourNotice : TOSNoticeViewController
    {
        public override string GetShownPersistencyKey() => "neighbour_notice_shown";

        public override string GetShownTimestampPersistencyKey() => "neighbour_notice_closed";

        /// <summary>Null, because the notice is not limited to a period.</summary>
        public override DateTime? GetEffectivenessDateFrom() => null;

        public override DateTime? GetEffectivenessDateTo() => null;

        public override string GetPolicyUrl() => "https://www.quenza.example/legal/neighbours";

        /// <summary>
        /// Returns null for keys that the notice does not define, so a new key needs no change
        /// here.
        /// </summary>
        public override string? GetLocalization(PolicyChangeDialogLocalizationKeys key) => key switch
        {
            PolicyChangeDialogLocalizationKeys.Header => "Neighbours",
            PolicyChangeDialogLocalizationKeys.Body => "They can visit your farm from now on.",
            PolicyChangeDialogLocalizationKeys.LinkText => "Read more",
            _ => null,
        };
    }
}
