using Benchmarks;
using Nexo;
using Xunit;

namespace Game.Tests.Data;

/// <summary>Whether the game is as good from the start as it is meant to be, played by somebody sensible.</summary>
public sealed class FirstHourTests
{
    /// <param name="seed">Decides all that is left to chance.</param>
    /// <param name="pace">How long the player takes for everything.</param>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(2, 1.8)]
    public void BeginnersAlwaysHaveSomethingToDoAndToLookForwardTo(int seed, double pace)
    {
        var errors = new List<string>();
        using var player = new SimulatedPlayer(seed, pace);
        EngineConsole.MessageLogged += (message, _, kind) =>
        {
            // Nobody can say who plays without a network.
            if (kind is (MessageKind.Error or MessageKind.Exception) && !message.Contains("[QidServiceInternal]", StringComparison.Ordinal))
            {
                errors.Add(message);
            }
        };
        player.Play(TimeSpan.FromHours(1));
        Assert.All(BalanceGoals.Check(player.History).Concat(BalanceGoals.CheckFirstHour(player.History)), static goal => Assert.True(goal.IsReached, $"{goal.Goal}: {goal.Result}"));
        Assert.Empty(errors);
    }
}
