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
        _factory.VideoFault = fault;
        Begin();
        Tap("ACCEPT");
        Host.Run(seconds);
        Await(() => Compliance.IsAllResolved);
        Assert.False(Store.HasKey("vppa_accepted_time"));
    }

    [Fact]
    public void TheTermsAreAskedForAgainUntilTheyCanBeShown()
    {
        var failures = 0;
        _factory.AreDialogsBroken = true;
        Begin();
        Compliance.OnQuestionFailed += () => failures++;
        Host.Run(20);
        Assert.True(Compliance.IsGateClosed);
        Assert.False(Compliance.IsAllResolved);

        Compliance.AskAgain();
        Host.Run(1);
        Assert.Equal(2, failures);

        _factory.AreDialogsBroken = false;
        Compliance.AskAgain();
        Tap("ACCEPT");
        Await(() => Compliance.IsAllResolved);
        Assert.False(Compliance.IsGateClosed);
    }
}
