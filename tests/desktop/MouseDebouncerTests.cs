using System.Numerics;
using Nexo;
using Xunit;

namespace Orchado.Tests;

/// <summary>The contact of a worn mouse flutters. A quick hand, a touchpad that lets go at once, and a slow machine are something else.</summary>
public sealed class MouseDebouncerTests
{
    /// <param name="frame">Milliseconds from one frame to the next.</param>
    /// <param name="turns">Milliseconds at which the button is pressed and let go in turns.</param>
    [Theory]
    [InlineData(1, 16, 0, 5, 15, 300)]
    [InlineData(1, 16, 0, 90, 130, 140)]
    [InlineData(1, 16, 0, 5, 10, 90, 100, 110)]
    [InlineData(2, 16, 0, 50, 100, 150)]
    [InlineData(2, 16, 0, 1, 100, 101)]
    [InlineData(2, 33, 0, 50, 100, 150)]
    [InlineData(2, 60, 0, 50, 100, 150)]
    [InlineData(4, 400, 0, 50, 100, 150, 200, 250, 300, 350)]
    public void OneClickIsOne(int clicks, int frame, params int[] turns)
    {
        using var host = new HeadlessHost();
        var mouse = new MouseDebouncer();
        var seen = new List<string>();
        Touch.FingerDown += _ => seen.Add("down");
        Touch.FingerUp += finger => seen.Add($"up after {Vector2.Distance(finger.StartPosition, finger.Position)}");
        for (int now = 0, turn = 0; now < turns[^1] + (10 * frame); now += frame)
        {
            for (; turn < turns.Length && turns[turn] <= now; turn++)
            {
                mouse.Handle(new InputEvent(turn % 2 == 0 ? InputKind.PointerDown : InputKind.PointerUp), Nanoseconds(now));

                // Who has let go may be elsewhere at once.
                mouse.Handle(new InputEvent(InputKind.PointerMoved, Point: new Vector2(turn % 2 * 500, 0)), Nanoseconds(now));
            }

            mouse.Update(Nanoseconds(now));
            host.RunFrames();
        }

        Assert.Equal(Enumerable.Repeat<string[]>(["down", "up after 0"], clicks).SelectMany(static click => click), seen);
    }

    private static ulong Nanoseconds(int milliseconds) => (ulong)milliseconds * 1_000_000;
}
