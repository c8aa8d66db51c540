using System.Globalization;
using System.Text.Json.Nodes;
using Backend;
using Nexo;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests.Compliance;

public sealed class TermsTests : ComplianceTest
{
    [Fact]
    public void ANewPlayerAcceptsTheTermsAndIsNeverAskedAgain()
    {
        Begin();
        Host.RunFrames(2);
        Assert.True(Compliance.IsWaitingForPlayer);
        Assert.False(Compliance.IsAgeGateVerified);

        Tap("ACCEPT");
        Assert.True(Store.GetBool(Terms, false));
        Await(() => Compliance.IsAllResolved);
        Assert.True(Compliance.IsAgeGateVerified);
        Assert.Contains("gdpr_funnel tos_notice accept", Events);
        Await(() => Store.GetBool("legal_version_synced_with_server_once", false));
        Assert.Single(Paths, "/v2/accept");

        Restart();
        Begin();
        Await(() => Compliance.IsAllResolved);
        Assert.DoesNotContain("/v2/accept", Paths);
        Assert.Null(SceneObject.Find("Compliance"));
    }

    /// <summary>The device looks only now and then whether there is a network, and misses such an absence.</summary>
    [Fact]
    public void WhatIsAcceptedWhileTheNetworkIsAwayForAMomentIsToldInTheSameRun()
    {
        Reachability.IsDisconnected = true;
        Begin();
        Tap("ACCEPT");
        Await(() => Compliance.IsAllResolved);
        Reachability.IsDisconnected = false;
        Host.Run(3);
        Await(() => Store.GetBool("terms_of_services_status_synced", false));
        Assert.Single(Paths, "/v2/accept");
    }

    [Fact]
    public void AnOpenQuestionFollowsTheLanguageOfTheDevice()
    {
        Begin();
        Await(() => Sees("ACCEPT"));
        foreach (var (culture, accept) in new[] { ("de-DE", "Annehmen"), ("zh-CN", "接受"), ("is-IS", "接受") })
        {
            Device.Culture = CultureInfo.GetCultureInfo(culture);
            Host.PauseFor(TimeSpan.FromSeconds(5));
            Host.RunFrames(2);
            Assert.Contains(accept, Seen().Select(static label => label.Text));
        }
    }

    [Fact]
    public void WhoHasNoLettersForHisLanguageReadsEnglishAndTheServersHearWhatHeSpeaks()
    {
        Device.Culture = CultureInfo.GetCultureInfo("ko-KR");
        Host.Machine.CanDisplayLanguages = false;
        Accept();
        Await(() => $"{World.Records<JsonObject>("policies").Find(Service<IUserService>().GetUserId())?["Language"]}" == "Korean");
    }

    [Fact]
    public void ChangedTermsMustBeAcceptedOnceMore()
    {
        Accept();
        World.Records<string>("terms").Set("changed", $"{World.Now.ToUnixTimeSeconds() + 60}");
        World.Now += TimeSpan.FromDays(1);
        Restart();
        Begin();
        Await(() => Sees("We have updated our terms"));
        Assert.False(Store.GetBool(Terms, true));

        // The program ends before he has answered.
        Restart();
        Begin();
        Await(() => Sees("We have updated our terms"));
        Tap("ACCEPT");
        Await(() => Compliance.IsAllResolved);
        Await(() => Paths.Contains("/v2/accept"));

        Restart();
        Begin();
        Await(() => Compliance.IsAllResolved);
    }

    [Theory]
    [InlineData("/get-user-data")]
    [InlineData("/legal/amended")]
    public void WhatHeHasAcceptedIsNotTakenForOldBecauseOfAServer(string failing)
    {
        World.Records<string>("terms").Set("changed", "1000");
        Fail(FaultKind.Refusing, failing, 1);
        Begin();
        Tap("ACCEPT");
        Await(() => Compliance.IsAllResolved);
        Await(() => Paths.Any(path => path.EndsWith(failing, StringComparison.Ordinal)));
        Host.Run(0.2);

        for (var i = 0; i < 2; i++)
        {
            Restart();
            Begin();
            Await(() => Compliance.IsAllResolved);
            Await(() => Store.GetBool("legal_version_synced_with_server_once", false));
        }
    }

    [Fact]
    public void SilentServersHoldNobodyForLong()
    {
        Accept();
        Fail(FaultKind.Silent, "");
        Restart();
        Begin();
        Host.Run(2.8);
        Assert.False(Compliance.IsAllResolved);
        Host.Run(0.4);
        Assert.True(Compliance.IsAllResolved);
    }

    [Fact]
    public void WithoutAnyAnswerOfAnEarlierTimeServersHaveLonger()
    {
        Fail(FaultKind.Silent, "");
        Begin();
        Tap("ACCEPT");
        Host.Run(9);
        Assert.False(Compliance.IsAllResolved);
        Host.Run(1.5);
        Assert.True(Compliance.IsAllResolved);
    }

    private void Accept()
    {
        Begin();
        Tap("ACCEPT");
        Await(() => Compliance.IsAllResolved);
        Await(() => Store.GetBool("legal_version_synced_with_server_once", false));
        _ = Paths;
    }
}
