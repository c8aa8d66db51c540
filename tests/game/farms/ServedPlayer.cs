using System.Diagnostics;
using Nexo;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>A player who waits for servers.</summary>
internal static class ServedPlayer
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    /// <summary>How much faster than real time the game may run, or it would give up servers that are busy for a moment.</summary>
    private const int Haste = 5;

    /// <summary>What is asked and answered at once may pass in a moment: the developers' pages, for one, look for news four times a second.</summary>
    private static readonly TimeSpan HeadStart = TimeSpan.FromSeconds(0.3);

    extension(PlayedGame game)
    {
        /// <summary>Waits until a text can be read somewhere.</summary>
        public void See(string text) => game.AwaitServers(() => Texts().Any(seen => seen.Contains(text, StringComparison.Ordinal)));

        /// <summary>Plays on until something is so. The servers work in real time, so the game's time passes at most <see cref="Haste"/> times as fast.</summary>
        public void AwaitServers(Func<bool> isReached)
        {
            var step = game.Host.FrameDuration;
            var (watch, start) = (Stopwatch.StartNew(), game.Host.Now);
            while (!isReached())
            {
                Assert.True(watch.Elapsed < Patience, $"It never happened. There are: {string.Join(" | ", Texts())}");
                var (pace, ahead) = game.IsAsking ? (0.001, TimeSpan.Zero) : (0.01, HeadStart);
                if (game.Host.Now - start < (watch.Elapsed * Haste) + ahead)
                {
                    game.Host.FrameDuration = pace;
                    game.Host.RunFrames();
                }

                Thread.Yield();
            }

            game.Host.FrameDuration = step;
        }
    }

    private static IEnumerable<string> Texts() => Scene.FindAll<Label>().Select(static label => label.Text);
}
