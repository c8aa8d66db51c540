using System.Numerics;

namespace Nexo;

/// <summary>Lets its object pop in with a little overshoot each time it is shown. It can be touched from the first moment.</summary>
public sealed class PopIn : Component
{
    private const float Smallest = 0.7f;
    private static readonly List<PopIn> Moving = [];
    private Spring _shown = new(500, 0.55f);

    static PopIn() => ProcessState.OnReset(Moving.Clear);

    /// <summary>Shows all at their full size at once, for a picture that stands still.</summary>
    internal static void Settle()
    {
        while (Moving is [.., var last])
        {
            last.Rest();
        }
    }

    protected override void OnEnabled()
    {
        Moving.Remove(this);
        Moving.Add(this);
        _shown.Value = _shown.Speed = 0;
        Show();
    }

    protected override void OnUpdate()
    {
        if (Moving.Contains(this))
        {
            _shown.Move(1, Time.UnscaledDeltaTime);
            Show();
            if (_shown.IsAtRest(1, 0.002f))
            {
                Rest();
            }
        }
    }

    protected override void OnDisabled() => Moving.Remove(this);

    private void Rest()
    {
        Moving.Remove(this);
        _shown.Value = 1;
        Show();
    }

    private void Show()
    {
        var look = Object.GetOrAdd<GraphicGroup>();
        look.Alpha = Math.Clamp(_shown.Value * 2, 0, 1);
        look.Squash = new Vector2(Smallest + ((1 - Smallest) * _shown.Value));
    }
}
