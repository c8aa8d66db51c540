using System.Diagnostics;
using Nexo;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Extension methods for tests that wait for the backend.</summary>
internal static class ServedPlayer
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(20);

    /// <summary>How many times faster than real time the game may run. Requests would time out at a higher speed if the backend is busy.</summary>
    private const int Haste = 5;

    /// <summary>
    /// How far game time may run ahead while no request is pending, so that quick responses need no waiting. For example, the developer panel
    /// requests news four times a second.
    /// </summary>
    private static readonly TimeSpan HeadStart = TimeSpan.FromSeconds(0.3);

    extension(PlayedGame game)
    {
        /// <summary>Waits until a visible label contains the text.</summary>
        public void See(string text) => game.AwaitServers(() => Texts().Any(seen => seen.Contains(text, StringComparison.Ordinal)));

        /// <summary>
        /// Runs frames until the condition is met. The backend works in real time, so game time passes at most <see cref="Haste"/> times as fast.
        /// </summary>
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
