using Vrelworks.Framework.Services.Compliance;
using Xunit;

namespace Framework.Tests.Compliance;

/// <summary>An adapter that fails must neither hold the start for ever nor let anybody pass a gate.</summary>
public sealed class BrokenAdapterTests : ComplianceTest
{
    private readonly BrokenFactory _factory = new();

    public BrokenAdapterTests() => ComplianceFactory.Provider = _factory;

    [Theory]
    [InlineData("initialize", 1)]
    [InlineData("silent", 12)]
    [InlineData("run", 1)]
    [InlineData("synchronize", 1)]
    public void OneThatNobodyMustAnswerIsPassed(string fault, double seconds)
    {
        var lines = new ConsoleLines();
        _factory.VideoFault = fault;
        Begin();
        Tap("ACCEPT");
        Host.Run(seconds);
        Await(() => Compliance.IsAllResolved);
        Assert.False(Store.HasKey("vppa_accepted_time"));
        Assert.Equal(
            fault == "initialize",
            lines.All.Exists(static line => line.Contains("Initialization of Compliance Adapter 'IVPPAAdapter' has thrown an exception: ")));

        // All others were resolved long before the run came to its end.
        Assert.Equal(fault == "silent", lines.All.Exists(static line => line.Contains("All already resolved. Cannot invoke OnAllResolved event twice.")));
    }

    [Fact]
    public void WhoeverWaitsHearsOfItAlsoWhenAnotherListenerFails()
    {
        var heard = new List<string>();
        Begin();
        Compliance.WhenAgeGateVerified(static () => throw new InvalidOperationException("The crash reporter has crashed."));
        Compliance.WhenAgeGateVerified(() => heard.Add("age"));
        Compliance.WhenAllResolved(static () => throw new InvalidOperationException("The caller has gone."));
        Compliance.WhenAllResolved(() => heard.Add("all"));
        Tap("ACCEPT");
        Await(() => Compliance.IsAllResolved);
        Assert.Equal(["age", "all"], heard);
    }

    [Fact]
    public void TheTermsAreAskedForAgainUntilTheyCanBeShown()
    {
        var failures = 0;
        _factory.AreDialogsBroken = true;
        Begin();
        Compliance.OnMandatoryDialogFailed += () => failures++;
        Host.Run(20);
        Assert.True(Compliance.IsGameBlocked);
        Assert.False(Compliance.IsAllResolved);

        Compliance.RetryMandatoryDialog();
        Host.Run(1);
        Assert.Equal(2, failures);

        _factory.AreDialogsBroken = false;
        Compliance.RetryMandatoryDialog();
        Tap("ACCEPT");
        Await(() => Compliance.IsAllResolved);
        Assert.False(Compliance.IsGameBlocked);
    }
}
