using Benchmarks;
using Nexo;
using Xunit;

namespace Game.Tests.Data;

/// <summary>Checks the goals for the first hour of the game with a simulated player who plays sensibly.</summary>
public sealed class FirstHourTests
{
    /// <param name="seed">The seed of all random decisions.</param>
    /// <param name="pace">The factor by which the player's actions take longer than usual.</param>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(2, 1.8)]
    public void TheGoalsForTheFirstHourAreReached(int seed, double pace)
    {
        var errors = new List<string>();
        using var player = new SimulatedPlayer(seed, pace);
        EngineConsole.MessageLogged += (message, _, kind) =>
        {
            // Errors about the player's identity are expected, because it is unknown without a network connection.
            if (kind is (MessageKind.Error or MessageKind.Exception) && !message.Contains("[QidServiceInternal]", StringComparison.Ordinal))
            {
                errors.Add(message);
            }
        };
        player.Play(TimeSpan.FromHours(1));

        var goals = BalanceGoals.Check(player.History).Concat(BalanceGoals.CheckFirstHour(player.History));
        Assert.All(goals, static goal => Assert.True(goal.IsReached, $"{goal.Goal}: {goal.Result}"));
        Assert.Empty(errors);
    }
}
