namespace Nexo;

/// <summary>Plays the animation states of an object, such as idling or working. The first state starts automatically.</summary>
public sealed class Animator : Component
{
    private readonly Dictionary<string, Animation> _states = new(StringComparer.Ordinal);
    private readonly Dictionary<string, AnimatedPart> _parts = new(StringComparer.Ordinal);
    private readonly List<(AnimationTrack Track, AnimatedPart Part)> _playing = [];
    private readonly List<string> _triggers = [];
    private string? _first;
    private bool _mayBegin = true;
    private Animation? _animation;
    private float _time;

    /// <summary>The name of the current state, or null.</summary>
    public string? State { get; private set; }

    /// <summary>The playback speed. 1 is normal, 0 freezes the current pose.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>The progress of the current state, from 0 to 1.</summary>
    public float NormalizedTime => _animation == null ? 0 : _time / _animation.Seconds;

    /// <summary>Adds a state. <see cref="SetTrigger"/> with the same name starts the state.</summary>
    public Animator Add(string state, Animation animation)
    {
        _states.Add(state, animation);
        _first ??= state;
        return this;
    }

    /// <summary>Plays a state from the beginning.</summary>
    public void Play(string state) => Play(state, 0, 0);

    /// <summary>Plays a state from a given progress.</summary>
    /// <param name="layer">Must be 0, because there is only one layer.</param>
    /// <param name="normalizedTime">The progress from 0 to 1.</param>
    public void Play(string state, int layer, float normalizedTime)
    {
        ArgumentOutOfRangeException.ThrowIfNotEqual(layer, 0);
        if (!_states.TryGetValue(state, out var animation))
        {
            EngineConsole.LogError($"The animator of '{Object.Name}' has no state '{state}'.");
            return;
        }

        Rest();
        State = state;
        _animation = animation;
        _time = Math.Clamp(normalizedTime, 0, 1) * animation.Seconds;
        foreach (var track in animation.Tracks)
        {
            if (Part(track.Part) is { } part)
            {
                _playing.Add((track, part));
            }
        }

        Pose();
    }

    /// <summary>Starts the state with this name in the next frame, unless it is already playing or the trigger is reset first.</summary>
    public void SetTrigger(string name)
    {
        ResetTrigger(name);
        _triggers.Add(name);
    }

    public void ResetTrigger(string name) => _triggers.Remove(name);

    /// <summary>Stops the animation and restores the original state of all parts. Other code can then move the parts.</summary>
    public void Stop()
    {
        Rest();
        State = null;
        _animation = null;
        _triggers.Clear();
        _mayBegin = false;
    }

    protected override void OnStart()
    {
        if (_mayBegin && State == null && _triggers.Count == 0 && _first != null)
        {
            Play(_first);
        }
    }

    protected override void OnUpdate()
    {
        FollowTriggers();
        if (_animation == null || Speed == 0 || Time.DeltaTime == 0)
        {
            return;
        }

        _time += Time.DeltaTime * Speed;
        if (_animation.Loops)
        {
            _time -= MathF.Floor(_time / _animation.Seconds) * _animation.Seconds;
        }
        else
        {
            _time = Math.Clamp(_time, 0, _animation.Seconds);
        }

        Pose();
    }

    private void FollowTriggers()
    {
        if (_triggers.Count == 0)
        {
            return;
        }

        var lastTrigger = _triggers[^1];
        _triggers.Clear();
        if (lastTrigger != State)
        {
            Play(lastTrigger);
        }
    }

    private void Pose()
    {
        foreach (var (track, part) in _playing)
        {
            track.Apply(part, _time);
        }
    }

    private void Rest()
    {
        foreach (var (track, part) in _playing)
        {
            track.Rest(part);
        }

        _playing.Clear();
    }

    private AnimatedPart? Part(string name)
    {
        if (_parts.TryGetValue(name, out var part) && part.Object.IsAlive)
        {
            return part;
        }

        var partObject = Find(Object, name);
        if (partObject == null)
        {
            EngineConsole.LogError($"Cannot animate the part '{name}' in the state '{State}' because '{Object.Name}' has no such part.");
            return null;
        }

        part = new AnimatedPart(partObject);
        _parts[name] = part;
        return part;
    }

    private static SceneObject? Find(SceneObject parent, string name)
    {
        foreach (var child in parent.Children)
        {
            var found = child.Name == name ? child : Find(child, name);
            if (found != null)
            {
                return found;
            }
        }

        return null;
    }
}
