/*
 * Checks the weighted random choice, the delayed calls and the Unix timestamps of Util against a
 * simulated game. xUnit creates a new instance for each test, so each one gets its own host, whose
 * clock only moves when the test runs frames.
 */
using Nexo;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests;

public sealed class UtilTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void HigherWeightsAreMoreLikely()
    {
        // The weights add up to 4, so "often" is expected in 3/4 of 4000 draws, which is 3000. The
        // range of 150 either way is over five standard deviations (about 27 each).
        var weights = new Dictionary<string, int> { ["never"] = 0, ["seldom"] = 1, ["often"] = 3 };
        var resultCounts = Enumerable.Range(0, 4000).CountBy(_ => Util.weightedRandom(weights)!).ToDictionary();
        Assert.Equal(["often", "seldom"], resultCounts.Keys.Order());

        // About three quarters of the results.
        Assert.InRange(resultCounts["often"], 2850, 3150);
    }

    [Fact]
    public void WithoutAPositiveWeightNothingIsChosen()
    {
        Assert.Null(Util.weightedRandom(new Dictionary<string, int> { ["never"] = 0 }));
        Assert.Null(Util.weightedRandom(new Dictionary<string, int>()));
    }

    [Fact]
    public void DelayedCallsRunInTheRightFrame()
    {
        var executedCalls = new List<string>();
        Util.DelayedCall(delay: 0, () => executedCalls.Add("next frame"));
        Util.DelayedCall(delay: 1, () => executedCalls.Add("a second later"));
        Assert.Empty(executedCalls);

        _host.RunFrames();
        Assert.Equal(["next frame"], executedCalls);

        // 0.9 seconds is still too early, but 0.9 + 0.2 = 1.1 passes the delay of 1.
        _host.Run(0.9);
        Assert.Single(executedCalls);

        _host.Run(0.2);
        Assert.Equal(["next frame", "a second later"], executedCalls);
    }

    [Fact]
    public void TimestampsCountSecondsFrom1970()
    {
        Assert.Equal(86_400, Util.GetTimestampFromDateTime(new DateTime(1970, 1, 2, 0, 0, 0, DateTimeKind.Utc)));
        Assert.Equal(_host.Now.ToUnixTimeSeconds(), Util.GetTime());
    }
}
