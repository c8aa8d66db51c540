using System.Numerics;

namespace Nexo;

/// <summary>
/// A value that changes over time. The first change happens in the next frame, and the last one sets exactly the end value.
/// </summary>
public sealed class Tween : IWaitable
{
    private readonly Func<Vector3>? _getStartValue;
    private readonly Action<float, Vector3>? _setValue;
    private readonly float _durationSeconds;
    private readonly int _firstFrame = Time.Frame + 1;
    private Ease _ease;
    private float _delaySeconds;
    private float _elapsedSeconds;
    private bool _hasStarted;
    private Vector3 _startValue;
    private Action? _onStart;
    private Action? _onComplete;

    /// <param name="target">The object that the tween belongs to. If it is destroyed, the tween ends without completing.</param>
    /// <param name="getStartValue">Returns the start value when the tween starts.</param>
    /// <param name="setValue">Sets the value. Receives the completed fraction, which ends at 1, and the start value.</param>
    internal Tween(SceneObject? target, float seconds, Func<Vector3>? getStartValue, Action<float, Vector3>? setValue)
    {
        Target = target;
        _durationSeconds = MathF.Max(0, seconds);
        _getStartValue = getStartValue;
        _setValue = setValue;
    }

    /// <summary>Whether the tween has completed, was cancelled or has lost its target.</summary>
    public bool IsDone { get; private set; }

    internal SceneObject? Target { get; }

    public Tween WithEase(Ease ease)
    {
        _ease = ease;
        return this;
    }

    public Tween WithDelay(float delay)
    {
        _delaySeconds = delay;
        return this;
    }

    public Tween OnStart(Action action)
    {
        _onStart += action;
        return this;
    }

    public Tween OnComplete(Action action)
    {
        _onComplete += action;
        return this;
    }

    /// <summary>Stops the tween at its current value, without calling the completion actions.</summary>
    public void Cancel() => IsDone = true;

    internal void Advance(float seconds)
    {
        if (IsDone || Time.Frame < _firstFrame)
        {
            return;
        }

        if (Target is { IsAlive: false })
        {
            IsDone = true;
            return;
        }

        _elapsedSeconds += seconds;
        if (_elapsedSeconds < _delaySeconds)
        {
            return;
        }

        SafeInvoker.Run(static tween => tween.UpdateValue(), this);
    }

    internal void CompleteNow()
    {
        if (IsDone)
        {
            return;
        }

        IsDone = true;
        var isTargetDestroyed = Target is { IsAlive: false };
        if (_onComplete != null && !isTargetDestroyed)
        {
            SafeInvoker.Run(_onComplete);
        }
    }

    private void UpdateValue()
    {
        if (!_hasStarted)
        {
            _hasStarted = true;
            _startValue = _getStartValue?.Invoke() ?? default;
            _onStart?.Invoke();

            // The start action may have cancelled this tween.
            if (IsDone)
            {
                return;
            }
        }

        var elapsedAfterDelay = _elapsedSeconds - _delaySeconds;
        var isLastUpdate = elapsedAfterDelay >= _durationSeconds;
        try
        {
            var progress = isLastUpdate ? 1 : _ease.Apply(elapsedAfterDelay / _durationSeconds);
            _setValue?.Invoke(progress, _startValue);
        }
        finally
        {
            if (isLastUpdate)
            {
                CompleteNow();
            }
        }
    }
}
