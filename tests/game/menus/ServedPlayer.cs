using System.Diagnostics;
using Nexo;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>A player who waits for servers.</summary>
internal static class ServedPlayer
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    extension(PlayedGame game)
    {
        /// <summary>Waits until a text can be read somewhere.</summary>
        public void See(string text) => game.AwaitServers(() => Texts().Any(seen => seen.Contains(text, StringComparison.Ordinal)));

        /// <summary>Plays on until something is so. The servers work in real time, so the game hardly moves on meanwhile.</summary>
        public void AwaitServers(Func<bool> isReached)
        {
            var step = game.Host.Step;
            game.Host.Step = 0.001;
            for (var watch = Stopwatch.StartNew(); !isReached(); Thread.Yield())
            {
                Assert.True(watch.Elapsed < Patience, $"It never happened. There are: {string.Join(" | ", Texts())}");
                game.Host.Frame();
            }

            game.Host.Step = step;
        }
    }

    private static IEnumerable<string> Texts() => Scene.All<Label>().Select(static label => label.Text);
}
