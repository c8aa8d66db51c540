using Vrelworks.Framework.Services.Compliance;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests that a failing compliance adapter neither blocks the start permanently nor lets a player pass the age gate.</summary>
public sealed class BrokenAdapterTests : ComplianceTest
{
    private readonly FaultyComplianceFactory _factory = new();

    public BrokenAdapterTests() => ComplianceFactory.Provider = _factory;

    /// <summary>The start waits a little more than ten seconds for the video notice, and then continues without it.</summary>
    [Theory]
    [InlineData(VideoNoticeFault.InitializationThrows, 1)]
    [InlineData(VideoNoticeFault.InitializationNeverEnds, 12)]
    [InlineData(VideoNoticeFault.DialogThrows, 1)]
    [InlineData(VideoNoticeFault.SynchronizationThrows, 1)]
    public void ABrokenOptionalAdapterDoesNotBlockTheStart(VideoNoticeFault fault, double secondsToWait)
    {
        _factory.VideoNoticeFault = fault;
        StartCompliance();
        AcceptTermsDialog();
        Host.Run(secondsToWait);
        WaitFor(() => Compliance.IsAllResolved);
        Assert.False(Storage.HasKey("vppa_accepted_time"));

        var isInitializationErrorLogged = Console.Contains("Initialization of Compliance Adapter 'IVPPAAdapter' has thrown an exception: ");
        Assert.Equal(fault == VideoNoticeFault.InitializationThrows, isInitializationErrorLogged);

        // All other adapters were resolved long before the timeout of the initialisation.
        var isRepeatedEventLogged = Console.Contains("All already resolved. Cannot invoke OnAllResolved event twice.");
        Assert.Equal(fault == VideoNoticeFault.InitializationNeverEnds, isRepeatedEventLogged);
    }

    [Fact]
    public void AFailingListenerDoesNotStopOthers()
    {
        var notifiedListeners = new List<string>();
        StartCompliance();
        Compliance.WhenAgeGateVerified(static () => throw new InvalidOperationException("The crash reporter has crashed."));
        Compliance.WhenAgeGateVerified(() => notifiedListeners.Add("age gate"));
        Compliance.WhenAllResolved(static () => throw new InvalidOperationException("The caller has gone."));
        Compliance.WhenAllResolved(() => notifiedListeners.Add("all resolved"));
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        Assert.Equal(["age gate", "all resolved"], notifiedListeners);
    }

    [Fact]
    public void TheTermsDialogIsRetriedUntilItOpens()
    {
        var failureCount = 0;
        _factory.AreDialogsBroken = true;
        StartCompliance();
        Compliance.OnMandatoryDialogFailed += () => failureCount++;

        // The service does not try again until the game asks for it.
        Host.Run(20);
        Assert.Equal(1, failureCount);
        Assert.True(Compliance.IsGameBlocked);
        Assert.False(Compliance.IsAllResolved);

        Compliance.RetryMandatoryDialog();
        Host.Run(1);
        Assert.Equal(2, failureCount);

        _factory.AreDialogsBroken = false;
        Compliance.RetryMandatoryDialog();
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        Assert.False(Compliance.IsGameBlocked);
    }
}
