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
    /// <param name="clickCount">The number of clicks that the game must receive.</param>
    /// <param name="frameDuration">The time between two frames in milliseconds.</param>
    /// <param name="buttonChangeTimes">The times in milliseconds at which the button is alternately pressed and released.</param>
    [Theory]

    // The contact bounces when the button is pressed, when it is released, and both times.
    [InlineData(1, 16, 0, 5, 15, 300)]
    [InlineData(1, 16, 0, 90, 130, 140)]
    [InlineData(1, 16, 0, 5, 10, 90, 100, 110)]

    // A fast double-click with a mouse and with a touchpad.
    [InlineData(2, 16, 0, 50, 100, 150)]
    [InlineData(2, 16, 0, 1, 100, 101)]

    // Fast clicks on slower and slower machines.
    [InlineData(2, 33, 0, 50, 100, 150)]
    [InlineData(2, 60, 0, 50, 100, 150)]
    [InlineData(4, 400, 0, 50, 100, 150, 200, 250, 300, 350)]
    public void EachClickIsReportedOnce(int clickCount, int frameDuration, params int[] buttonChangeTimes)
    {
        using var host = new HeadlessHost();
        var debouncer = new MouseDebouncer();
        var events = new List<string>();
        Touch.FingerDown += _ => events.Add("down");
        Touch.FingerUp += finger => events.Add($"up after {Vector2.Distance(finger.StartPosition, finger.Position)}");

        var nextChange = 0;
        var endTime = buttonChangeTimes[^1] + (10 * frameDuration);
        for (var now = 0; now < endTime; now += frameDuration)
        {
            while (nextChange < buttonChangeTimes.Length && buttonChangeTimes[nextChange] <= now)
            {
                var isPress = nextChange % 2 == 0;
                debouncer.Handle(new InputEvent(isPress ? InputKind.PointerDown : InputKind.PointerUp), ToNanoseconds(now));

                // The mouse may have moved elsewhere immediately after the button was released.
                var position = isPress ? Vector2.Zero : new Vector2(500, 0);
                debouncer.Handle(new InputEvent(InputKind.PointerMoved, Point: position), ToNanoseconds(now));
                nextChange++;
            }

            debouncer.Update(ToNanoseconds(now));
            host.RunFrames();
        }

        string[] eventsOfOneClick = ["down", "up after 0"];
        Assert.Equal(Enumerable.Repeat(eventsOfOneClick, clickCount).SelectMany(static events => events), events);
    }

    private static ulong ToNanoseconds(int milliseconds) => (ulong)milliseconds * 1_000_000;
}
