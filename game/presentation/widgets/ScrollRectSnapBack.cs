using System.Numerics;
using Nexo;

/// <summary>A scroll view whose content returns to a fixed position after a drag.</summary>
public sealed class ScrollRectSnapBack : ScrollView
{
    private const float ReturnDuration = 0.8f;
    private const float MinCoastSpeed = 1.1f;

    /// <summary>The position to which the content returns after a drag.</summary>
    public Vector2 snapPosition;

    /// <summary>
    /// Moves the content immediately to a new position, to which it also returns after later drags. Cancels any earlier movement.
    /// </summary>
    public void SetContentPosition(Vector2 snapPosition)
    {
        this.snapPosition = snapPosition;
        if (Content != null)
        {
            Tweens.Cancel(Content.Object);
            Stop();
            RestoreElasticMovement();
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

    /// <summary>Lets the content glide on after the drag until it has slowed down, and then returns it to its fixed position.</summary>
    public override void OnDragEnd(PointerEvent pointer)
    {
        base.OnDragEnd(pointer);
        if (Content == null)
        {
            return;
        }

        Tweens.MoveAnchored(Content, snapPosition, ReturnDuration)
            .WithEase(Ease.OutQuad)
            .WithDelay(GetCoastTime())
            .OnStart(BeginReturn)
            .OnComplete(RestoreElasticMovement);
    }

    private void BeginReturn()
    {
        Stop();
        Movement = ScrollMovement.Unrestricted;
    }

    private void RestoreElasticMovement() => Movement = ScrollMovement.Elastic;

    /// <summary>Returns how long the content will continue to move after the drag, in seconds.</summary>
    private float GetCoastTime()
    {
        var seconds = 0f;
        for (var speed = Velocity; speed.Length() > MinCoastSpeed && DecelerationRate > 0; speed -= speed * DecelerationRate)
        {
            seconds += Time.FixedStep;
        }

        return seconds;
    }
}
