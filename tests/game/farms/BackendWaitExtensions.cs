using System.Diagnostics;
using Nexo;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>Extension methods for tests that wait for the backend.</summary>
internal static class BackendWaitExtensions
{
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(20);

    /// <summary>
    /// The maximum speed of the game, as a multiple of real time. At a higher speed, requests would time out while the backend is busy.
    /// </summary>
    private const int MaxSpeed = 5;

    /// <summary>
    /// How far game time may run ahead of its maximum speed while no request is pending. The game then reaches its next request without
    /// waiting. For example, the developer console requests news four times a second.
    /// </summary>
    private static readonly TimeSpan MaxLead = TimeSpan.FromSeconds(0.3);

    extension(HeadlessGame game)
    {
        /// <summary>Waits until a visible label contains the text.</summary>
        public void WaitForText(string text) =>
            game.WaitForBackend(() => GetVisibleTexts().Any(visibleText => visibleText.Contains(text, StringComparison.Ordinal)));

        /// <summary>
        /// Runs frames until the condition is met. The backend works in real time, so game time passes at most <see cref="MaxSpeed"/> times
        /// as fast.
        /// </summary>
        public void WaitForBackend(Func<bool> condition)
        {
            var frameDuration = game.Host.FrameDuration;
            var stopwatch = Stopwatch.StartNew();
            var startTime = game.Host.Now;
            while (!condition())
            {
                if (stopwatch.Elapsed > Timeout)
                {
                    Assert.Fail($"The condition was not met in time. Visible texts: {string.Join(" | ", GetVisibleTexts())}");
                }

                var (secondsPerFrame, maxLead) = game.HasPendingRequests ? (0.001, TimeSpan.Zero) : (0.01, MaxLead);
                if (game.Host.Now - startTime < (stopwatch.Elapsed * MaxSpeed) + maxLead)
                {
                    game.Host.FrameDuration = secondsPerFrame;
                    game.Host.RunFrames();
                }

                Thread.Yield();
            }

            game.Host.FrameDuration = frameDuration;
        }
    }

    private static IEnumerable<string> GetVisibleTexts() => Scene.FindAll<Label>().Select(static label => label.Text);
}
