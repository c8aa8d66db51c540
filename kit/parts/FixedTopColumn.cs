using Nexo;

namespace Kit;

/// <summary>
/// Keeps the upper edge of a column in place when its content changes, so that buttons do not move while the player is about to press them.
/// </summary>
public sealed class FixedTopColumn : Component
{
    /// <summary>How long the column stays centred after it has appeared, in seconds. By then, its initial content is complete.</summary>
    private const float SettlingTime = 0.25f;

    private Column _column = null!;
    private UiTransform _transform = null!;
    private float _secondsSinceRestart;
    private float _spaceAbove;
    private Rect _window;

    protected override void OnCreated()
    {
        _column = Object.Get<Column>()!;
        _transform = Object.Get<UiTransform>()!;
    }

    protected override void OnEnabled() => Restart();

    /// <summary>Centres the column again after a pause, because its content may have changed considerably during a video.</summary>
    protected override void OnPause(bool paused) => Restart();

    /// <summary>Aligns the column so that its upper edge stays in place, even if the height of its content has changed.</summary>
    protected override void OnLateUpdate()
    {
        // The size of the column depends on the window.
        if (_window != Rendering.Window)
        {
            Restart();
        }

        var freeHeight = _transform.Size.Y - _column.Padding.Top - _column.Padding.Bottom - GetContentHeight();
        if (_secondsSinceRestart < SettlingTime)
        {
            // The initial content may still be incomplete, so the column stays centred.
            _secondsSinceRestart += Time.UnscaledDeltaTime;
            _spaceAbove = freeHeight / 2;
            return;
        }

        // If the content has become too high, it is aligned to the bottom.
        var canKeepTop = freeHeight > _spaceAbove && freeHeight > 0;
        var shareOfSpaceAbove = canKeepTop ? _spaceAbove / freeHeight : 1;
        _column.Alignment = Anchor.Center with { Y = 1 - shareOfSpaceAbove };
    }

    /// <summary>Centres the column. Its upper edge becomes fixed again after <see cref="SettlingTime"/>.</summary>
    private void Restart()
    {
        _secondsSinceRestart = 0;
        _window = Rendering.Window;
        _column.Alignment = Anchor.Center;
    }

    private float GetContentHeight()
    {
        var height = 0f;
        var visibleChildCount = 0;
        for (var i = 0; i < Object.ChildCount; i++)
        {
            var child = Object.GetChild(i);
            var transform = child.Get<UiTransform>();
            if (child.ActiveSelf && transform is { IgnoresLayout: false })
            {
                height += transform.Size.Y;
                visibleChildCount++;
            }
        }

        var totalGap = _column.Gap * Math.Max(0, visibleChildCount - 1);
        return height + totalGap;
    }
}
