/*
 * Checks interface components by running a simulated host for some time and then reading what a
 * player would see, such as a label's text, a position, a colour or a scale. Small helper methods
 * build a canvas with one component under test, and a drag is simulated from the centre of the
 * screen. Time passes only through the host's Run and RunFrames, so the order of changes and runs
 * determines which phase of an animation a check sees.
 */
using System.Globalization;
using System.Numerics;
using Nexo;
using Xunit;

namespace Game.Tests.Binding;

public sealed class WidgetTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void AnAnimatedNumberNeverMovesAwayFromItsLatestTarget()
    {
        var number = CreateAnimatedNumber();
        number.SetInt(100);
        _host.Run(0.3);

        // The number is still on its way from 0 to 100.
        var lastNumber = GetVisibleNumber();
        Assert.InRange(lastNumber, 60, 75);

        // The target changes while the number is between 60 and 75 and rising. From here on, each
        // frame must show a value between 50 and the one before it, so the number may neither
        // continue upwards nor drop below 50 and return.
        number.SetInt(50);
        for (var i = 0; i < 40; i++)
        {
            _host.RunFrames();
            Assert.InRange(GetVisibleNumber(), 50, lastNumber);
            lastNumber = GetVisibleNumber();
        }

        Assert.Equal(50, lastNumber);

        int GetVisibleNumber() => int.Parse(number.Object.Get<Label>()!.Text, CultureInfo.InvariantCulture);
    }

    [Fact]
    public void AnAnimatedNumberReachesItsTargetExactly()
    {
        var number = CreateAnimatedNumber();
        // A float cannot hold this number: the nearest one is 123456792. The test therefore fails
        // if the last step shows an interpolated float instead of the target.
        number.SetInt(123_456_789);
        _host.Run(1);
        Assert.Equal("123456789", number.Object.Get<Label>()!.Text);
    }

    [Fact]
    public void AListSpringsBackToItsRestPosition()
    {
        const float RestX = -380;
        var list = CreateScrollingList();
        list.SetContentPosition(new Vector2(RestX, 0));
        _host.RunFrames();
        DragListToTheRight();
        // The content must have moved right by at least 10, otherwise the return to the rest
        // position below would prove nothing.
        Assert.InRange(GetContentX(), RestX + 10, 0);

        _host.Run(6);
        Assert.Equal(RestX, GetContentX(), 0.5);

        float GetContentX() => list.Content!.AnchoredPosition.X;
    }

    [Fact]
    public void AListThatIsSpringingBackMovesToItsNewRestPosition()
    {
        const float FirstRestX = -380;
        const float NewRestX = -760;
        var list = CreateScrollingList();
        list.SetContentPosition(new Vector2(FirstRestX, 0));
        _host.RunFrames();
        DragListToTheRight();
        // The wait is short so that the list is still returning to -380 when the new position is
        // set. The old target must not win afterwards.
        _host.Run(0.2);
        list.SetContentPosition(new Vector2(NewRestX, 0));
        _host.Run(6);
        Assert.Equal(NewRestX, list.Content!.AnchoredPosition.X, 0.5);
    }

    [Fact]
    public void TheScreenFadesInFromBlack()
    {
        // AddToScene returns the canvas, so its first child is the box with the fade.
        var fade = Ui.Canvas("interface").Children(Ui.Box("fade").Fill().With<ScreenFade>()).AddToScene().Children[0];
        Assert.Equal(Color.Black, fade.Get<Image>()!.Color);
        _host.Run(0.6);
        Assert.False(fade.ActiveSelf);
    }

    [Fact]
    public void APausedAnimationShowsItsLastFrame()
    {
        var challenge = SceneObject.Create("challenge");
        var animator = challenge.Add<Animator>().Add("appear", new Animation(1)).Add("Daily-Challenges", new Animation(2));
        challenge.Add<PauseAnimation>();
        _host.Run(3);
        Assert.Equal("Daily-Challenges", animator.State);
        Assert.Equal(0.99f, animator.NormalizedTime);
    }

    /// <summary>A press becomes a drag after two millimetres.</summary>
    [Theory]
    [InlineData(400, 32)]
    [InlineData(160, 13)]
    public void TheDragThresholdDependsOnTheResolutionOfTheDisplay(float dpi, int pixels)
    {
        // Two millimetres at 400 dpi are 2 / 25.4 * 400 = 31.5 pixels, and at 160 dpi 12.6, both
        // rounded up. The resolution is set first because the threshold is checked without running
        // a frame after the component is added.
        Screen.Dpi = dpi;
        SceneObject.Create("events").Add<PixelDragThresholdFix>();
        Assert.Equal(pixels, EventSystem.DragThreshold);
    }

    /// <summary>The full bar has a width of 2. Values below 0 and above 1 are limited.</summary>
    [Theory]
    [InlineData(1.5f, 2)]
    [InlineData(0.25f, 0.5f)]
    [InlineData(-1, 0)]
    public void AProgressBarShowsItsValueAsPartOfItsWidth(float share, float width)
    {
        var bar = SceneObject.Create("bar");
        // The scale is set before the component is added, as this width is the one that counts as
        // full. A share of 0.25 gives 0.25 * 2 = 0.5, while height and depth stay as they are.
        bar.LocalScale = new Vector3(2, 3, 1);
        bar.Add<SpriteProgress>().SetValue(share);
        Assert.Equal(new Vector3(width, 3, 1), bar.LocalScale);
    }

    private void DragListToTheRight()
    {
        // The list lies in the centre of the screen, so the press hits it.
        var screenCenter = new Vector2(Screen.Width / 2f, Screen.Height / 2f);
        _host.Drag(screenCenter, screenCenter + new Vector2(200, 0));
    }

    private static AnimatedText CreateAnimatedNumber()
    {
        var text = Ui.Text("0", TextStyle.Plain).With<AnimatedText>();
        return Ui.Canvas("interface").Children(text).AddToScene().GetInChildren<AnimatedText>()!;
    }

    /// <summary>Creates a list in the centre of the screen.</summary>
    private static ScrollRectSnapBack CreateScrollingList()
    {
        // Content of 2000 in a view of 600 leaves 1400 to scroll, which is more than the 760 that
        // the tests need.
        var content = Ui.Box("long").Size(2000, 200);
        var list = Ui.Scroll<ScrollRectSnapBack>("levels").Size(600, 200).Row().Children(content);
        return Ui.Canvas("interface").Children(list).AddToScene().GetInChildren<ScrollRectSnapBack>()!;
    }
}
