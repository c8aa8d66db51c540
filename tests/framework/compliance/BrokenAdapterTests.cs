using Vrelworks.Framework.Services.Compliance;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>Tests that a failing adapter neither blocks the start permanently nor lets a player pass the age gate.</summary>
public sealed class BrokenAdapterTests : ComplianceTest
{
    private readonly FaultyComplianceFactory _factory = new();

    public BrokenAdapterTests() => ComplianceFactory.Provider = _factory;

    [Theory]
    [InlineData("initialize", 1)]
    [InlineData("silent", 12)]
    [InlineData("run", 1)]
    [InlineData("synchronize", 1)]
    public void ABrokenOptionalAdapterDoesNotBlockTheStart(string fault, double seconds)
    {
        var console = new ConsoleLog();
        _factory.VideoNoticeFault = fault;
        StartCompliance();
        AcceptTermsDialog();
        Host.Run(seconds);
        WaitFor(() => Compliance.IsAllResolved);
        Assert.False(Storage.HasKey("vppa_accepted_time"));
        Assert.Equal(
            fault == "initialize",
            console.Contains("Initialization of Compliance Adapter 'IVPPAAdapter' has thrown an exception: "));

        // All other adapters were resolved long before the timeout.
        Assert.Equal(
            fault == "silent",
            console.Contains("All already resolved. Cannot invoke OnAllResolved event twice."));
    }

    [Fact]
    public void AFailingListenerDoesNotStopOthers()
    {
        var notifications = new List<string>();
        StartCompliance();
        Compliance.WhenAgeGateVerified(static () => throw new InvalidOperationException("The crash reporter has crashed."));
        Compliance.WhenAgeGateVerified(() => notifications.Add("age"));
        Compliance.WhenAllResolved(static () => throw new InvalidOperationException("The caller has gone."));
        Compliance.WhenAllResolved(() => notifications.Add("all"));
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        Assert.Equal(["age", "all"], notifications);
    }

    [Fact]
    public void TheTermsDialogIsRetriedUntilItOpens()
    {
        var failures = 0;
        _factory.AreDialogsBroken = true;
        StartCompliance();
        Compliance.OnMandatoryDialogFailed += () => failures++;
        Host.Run(20);
        Assert.True(Compliance.IsGameBlocked);
        Assert.False(Compliance.IsAllResolved);

        Compliance.RetryMandatoryDialog();
        Host.Run(1);
        Assert.Equal(2, failures);

        _factory.AreDialogsBroken = false;
        Compliance.RetryMandatoryDialog();
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        Assert.False(Compliance.IsGameBlocked);
    }
}
