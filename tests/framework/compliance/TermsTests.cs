using System.Globalization;
using System.Text.Json.Nodes;
using Backend;
using Nexo;
using Vrelworks.Framework.Services.User;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests when the player must accept the terms of service, and how the backend is informed.</summary>
public sealed class TermsTests : ComplianceTest
{
    private const string AcceptancePath = "/v2/accept";
    private const string ChangedTermsText = "We have updated our terms";

    [Fact]
    public void ANewPlayerAcceptsTheTermsOnlyOnce()
    {
        StartCompliance();
        Host.RunFrames(2);
        Assert.True(Compliance.IsWaitingForPlayer);
        Assert.False(Compliance.IsAgeGateVerified);

        AcceptTermsDialog();
        Assert.True(Storage.GetBool(TermsAcceptedKey, false));
        WaitFor(() => Compliance.IsAllResolved);
        Assert.True(Compliance.IsAgeGateVerified);
        Assert.Contains("gdpr_funnel tos_notice accept", TrackedEvents);
        WaitFor(() => Storage.GetBool("legal_version_synced_with_server_once", false));
        Assert.Single(TakeRequestedPaths(), AcceptancePath);

        RestartGame();
        StartCompliance();
        WaitFor(() => Compliance.IsAllResolved);
        Assert.DoesNotContain(AcceptancePath, TakeRequestedPaths());

        // No dialog has been shown since the restart.
        Assert.Null(SceneObject.Find("Compliance"));
    }

    /// <summary>
    /// The device does not notice such a short interruption, so the service itself checks once per second whether the game is online again.
    /// </summary>
    [Fact]
    public void AnAcceptanceWhileOfflineIsSentLater()
    {
        Reachability.IsForcedOffline = true;
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        Reachability.IsForcedOffline = false;
        Host.Run(3);
        WaitFor(() => Storage.GetBool("terms_of_services_status_synced", false));
        Assert.Single(TakeRequestedPaths(), AcceptancePath);
    }

    /// <summary>The game has no Icelandic texts, so the dialog keeps its last language.</summary>
    [Fact]
    public void AnOpenDialogFollowsTheDeviceLanguage()
    {
        StartCompliance();
        WaitFor(() => IsTextVisible("ACCEPT"));
        foreach (var (culture, expectedButtonText) in new[] { ("de-DE", "Annehmen"), ("zh-CN", "接受"), ("is-IS", "接受") })
        {
            // The game is paused while the player changes the language in the settings of the device.
            Device.Culture = CultureInfo.GetCultureInfo(culture);
            Host.PauseFor(TimeSpan.FromSeconds(5));
            Host.RunFrames(2);
            Assert.Contains(expectedButtonText, GetVisibleLabels().Select(static label => label.Text));
        }
    }

    /// <summary>The dialog has an English button, but the backend receives the language of the device.</summary>
    [Fact]
    public void ALanguageThatCannotBeDisplayedIsShownInEnglish()
    {
        Device.Culture = CultureInfo.GetCultureInfo("ko-KR");
        Host.Hardware.CanDisplayLanguages = false;
        AcceptTerms();
        WaitFor(() => $"{Backend.Records<JsonObject>("policies").Find(GetService<IUserService>().GetUserId())?["Language"]}" == "Korean");
    }

    [Fact]
    public void ChangedTermsMustBeAcceptedAgain()
    {
        AcceptTerms();
        var changeTime = Backend.Now + TimeSpan.FromMinutes(1);
        Backend.Records<string>("terms").Set("changed", $"{changeTime.ToUnixTimeSeconds()}");
        Backend.Now += TimeSpan.FromDays(1);
        RestartGame();
        StartCompliance();
        WaitFor(() => IsTextVisible(ChangedTermsText));
        Assert.False(Storage.GetBool(TermsAcceptedKey, true));

        // The program ends before the player has accepted the new terms.
        RestartGame();
        StartCompliance();
        WaitFor(() => IsTextVisible(ChangedTermsText));
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        WaitForRequest(AcceptancePath);

        // The next start needs no decision.
        RestartGame();
        StartCompliance();
        WaitFor(() => Compliance.IsAllResolved);
    }

    [Theory]
    [InlineData("/get-user-data")]
    [InlineData("/legal/amended")]
    public void AServerErrorDoesNotMakeAcceptedTermsOutdated(string failingPath)
    {
        const string longAgo = "1000";
        Backend.Records<string>("terms").Set("changed", longAgo);
        AddFault(FaultKind.Refusing, failingPath, times: 1);
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        WaitFor(() => TakeRequestedPaths().Any(path => path.EndsWith(failingPath, StringComparison.Ordinal)));

        // The game needs a few frames to handle the error.
        Host.Run(0.2);

        // The terms dialog does not open at the next two starts.
        for (var i = 0; i < 2; i++)
        {
            RestartGame();
            StartCompliance();
            WaitFor(() => Compliance.IsAllResolved);
            WaitFor(() => Storage.GetBool("legal_version_synced_with_server_once", false));
        }
    }

    /// <summary>Servers have three seconds to respond if the player has accepted the terms before.</summary>
    [Fact]
    public void SilentServersDelayTheStartOnlyBriefly()
    {
        AcceptTerms();
        AddFault(FaultKind.Silent, "");
        RestartGame();
        StartCompliance();
        Host.Run(2.8);
        Assert.False(Compliance.IsAllResolved);
        Host.Run(0.4);
        Assert.True(Compliance.IsAllResolved);
    }

    /// <summary>Servers have ten seconds to respond at the first start.</summary>
    [Fact]
    public void SilentServersHaveMoreTimeAtTheFirstStart()
    {
        AddFault(FaultKind.Silent, "");
        StartCompliance();
        AcceptTermsDialog();
        Host.Run(9);
        Assert.False(Compliance.IsAllResolved);
        Host.Run(1.5);
        Assert.True(Compliance.IsAllResolved);
    }

    /// <summary>Starts the game for a new player, who accepts the terms, and waits until the backend knows this.</summary>
    private void AcceptTerms()
    {
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        WaitFor(() => Storage.GetBool("legal_version_synced_with_server_once", false));
        _ = TakeRequestedPaths();
    }
}
