using System.Numerics;
using Nexo;

/// <summary>A scroll view that springs back to its place of rest when it is let go.</summary>
public sealed class ScrollRectSnapBack : ScrollView
{
    private const float ReturnSeconds = 0.8f;
    private const float SlowEnough = 1.1f;

    /// <summary>Where the content rests.</summary>
    public Vector2 snapPosition;

    /// <summary>Moves the content to a new place of rest, and ends its way back to the old one.</summary>
    public void SetContentPosition(Vector2 snapPosition)
    {
        this.snapPosition = snapPosition;
        if (Content != null)
        {
            Tweens.Cancel(Content.Object);
            Stop();
            Hold();
            Content.AnchoredPosition = snapPosition;
        }
    }

    public override void OnDragBegin(PointerEvent pointer)
    {
        Movement = ScrollMovement.Elastic;
        base.OnDragBegin(pointer);
        if (Content != null)
        {
            Tweens.Cancel(Content.Object);
        }
    }

    public override void OnDragEnd(PointerEvent pointer)
    {
        base.OnDragEnd(pointer);
        if (Content != null)
        {
            Tweens.MoveAnchored(Content, snapPosition, ReturnSeconds).WithEase(Ease.OutQuad).WithDelay(CoastTime()).OnStart(LetGo).OnComplete(Hold);
        }
    }

    private void LetGo()
    {
        Stop();
        Movement = ScrollMovement.Unrestricted;
    }

    private void Hold() => Movement = ScrollMovement.Elastic;

    /// <summary>How long the content will glide on by itself.</summary>
    private float CoastTime()
    {
        var seconds = 0f;
        for (var speed = Velocity; speed.Length() > SlowEnough && DecelerationRate > 0; speed -= speed * DecelerationRate)
        {
            seconds += Time.FixedStep;
        }

        return seconds;
    }
}
