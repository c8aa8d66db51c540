using Vrelworks.Framework.Services.Compliance;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests that a failing compliance adapter neither blocks the start permanently nor lets a player pass the age gate.</summary>
public sealed class BrokenAdapterTests : ComplianceTest
{
    private readonly FaultyComplianceFactory _factory = new();

    public BrokenAdapterTests() => ComplianceFactory.Provider = _factory;

    /// <summary>The video notice throws an exception at one step of the start, or does not respond until its timeout.</summary>
    [Theory]
    [InlineData("initialize", 1)]
    [InlineData("silent", 12)]
    [InlineData("run", 1)]
    [InlineData("synchronize", 1)]
    public void ABrokenOptionalAdapterDoesNotBlockTheStart(string fault, double secondsToWait)
    {
        _factory.VideoNoticeFault = fault;
        StartCompliance();
        AcceptTermsDialog();
        Host.Run(secondsToWait);
        WaitFor(() => Compliance.IsAllResolved);
        Assert.False(Storage.HasKey("vppa_accepted_time"));

        var isInitializationErrorLogged = Console.Contains("Initialization of Compliance Adapter 'IVPPAAdapter' has thrown an exception: ");
        Assert.Equal(fault == "initialize", isInitializationErrorLogged);

        // All other adapters were resolved long before the timeout of the silent one.
        var isRepeatedEventLogged = Console.Contains("All already resolved. Cannot invoke OnAllResolved event twice.");
        Assert.Equal(fault == "silent", isRepeatedEventLogged);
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
