using System.Numerics;
using Nexo;
using Xunit;

namespace Orchado.Tests;

/// <summary>
/// Tests that the bouncing contact of a worn mouse causes no additional clicks. Fast clicks, touchpads that release the button at once, and
/// slow machines must not be mistaken for a worn mouse.
/// </summary>
public sealed class MouseDebouncerTests
{
    /// <param name="clicks">The number of clicks that the game must receive.</param>
    /// <param name="frame">The time between two frames in milliseconds.</param>
    /// <param name="times">The times in milliseconds at which the button is alternately pressed and released.</param>
    [Theory]
    [InlineData(1, 16, 0, 5, 15, 300)]
    [InlineData(1, 16, 0, 90, 130, 140)]
    [InlineData(1, 16, 0, 5, 10, 90, 100, 110)]
    [InlineData(2, 16, 0, 50, 100, 150)]
    [InlineData(2, 16, 0, 1, 100, 101)]
    [InlineData(2, 33, 0, 50, 100, 150)]
    [InlineData(2, 60, 0, 50, 100, 150)]
    [InlineData(4, 400, 0, 50, 100, 150, 200, 250, 300, 350)]
    public void EachClickIsReportedOnce(int clicks, int frame, params int[] times)
    {
        using var host = new HeadlessHost();
        var debouncer = new MouseDebouncer();
        var events = new List<string>();
        Touch.FingerDown += _ => events.Add("down");
        Touch.FingerUp += finger => events.Add($"up after {Vector2.Distance(finger.StartPosition, finger.Position)}");

        var next = 0;
        var end = times[^1] + (10 * frame);
        for (var now = 0; now < end; now += frame)
        {
            while (next < times.Length && times[next] <= now)
            {
                var isPress = next % 2 == 0;
                debouncer.Handle(new InputEvent(isPress ? InputKind.PointerDown : InputKind.PointerUp), ToNanoseconds(now));

                // The mouse may have moved elsewhere immediately after the button was released.
                var position = isPress ? Vector2.Zero : new Vector2(500, 0);
                debouncer.Handle(new InputEvent(InputKind.PointerMoved, Point: position), ToNanoseconds(now));
                next++;
            }

            debouncer.Update(ToNanoseconds(now));
            host.RunFrames();
        }

        string[] clickEvents = ["down", "up after 0"];
        Assert.Equal(Enumerable.Repeat(clickEvents, clicks).SelectMany(static click => click), events);
    }

    private static ulong ToNanoseconds(int milliseconds) => (ulong)milliseconds * 1_000_000;
}
