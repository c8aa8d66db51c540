namespace Nexo;

/// <summary>Plays the animation states of an object, such as idling or working. The first state starts automatically.</summary>
public sealed class Animator : Component
{
    private readonly Dictionary<string, Animation> _states = new(StringComparer.Ordinal);
    private readonly Dictionary<string, AnimatedPart> _parts = new(StringComparer.Ordinal);
    private readonly List<(AnimationTrack Track, AnimatedPart Part)> _activeTracks = [];
    private readonly List<string> _triggers = [];
    private string? _initialState;
    private bool _startsAutomatically = true;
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
        _initialState ??= state;
        return this;
    }

    /// <summary>Plays a state from the beginning.</summary>
    public void Play(string state) => Play(state, 0, 0);

    /// <summary>Plays a state, starting at the given progress.</summary>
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

        ResetPartsAndClearTracks();
        State = state;
        _animation = animation;
        _time = Math.Clamp(normalizedTime, 0, 1) * animation.Seconds;
        foreach (var track in animation.Tracks)
        {
            if (FindPart(track.PartName) is { } part)
            {
                _activeTracks.Add((track, part));
            }
        }

        ApplyPose();
    }

    /// <summary>Starts the state with this name at the next update, unless it is already playing or the trigger is reset first.</summary>
    /// <remarks>If several triggers are set, only the last one has an effect.</remarks>
    public void SetTrigger(string name)
    {
        ResetTrigger(name);
        _triggers.Add(name);
    }

    public void ResetTrigger(string name) => _triggers.Remove(name);

    /// <summary>Stops the animation and restores the original state of all parts. Other code can then move the parts.</summary>
    public void Stop()
    {
        ResetPartsAndClearTracks();
        State = null;
        _animation = null;
        _triggers.Clear();
        _startsAutomatically = false;
    }

    protected override void OnStart()
    {
        if (_startsAutomatically && State == null && _triggers.Count == 0 && _initialState != null)
        {
            Play(_initialState);
        }
    }

    protected override void OnUpdate()
    {
        ApplyTriggers();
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

        ApplyPose();
    }

    private void ApplyTriggers()
    {
        if (_triggers.Count == 0)
        {
            return;
        }

        // Playing the states of earlier triggers would have no effect, because the last one would replace them immediately.
        var lastTrigger = _triggers[^1];
        _triggers.Clear();
        if (lastTrigger != State)
        {
            Play(lastTrigger);
        }
    }

    private void ApplyPose()
    {
        foreach (var (track, part) in _activeTracks)
        {
            track.Apply(part, _time);
        }
    }

    private void ResetPartsAndClearTracks()
    {
        foreach (var (track, part) in _activeTracks)
        {
            track.Reset(part);
        }

        _activeTracks.Clear();
    }

    private AnimatedPart? FindPart(string name)
    {
        if (_parts.TryGetValue(name, out var part) && part.Object.IsAlive)
        {
            return part;
        }

        var partObject = FindDescendant(Object, name);
        if (partObject == null)
        {
            EngineConsole.LogError($"Cannot animate the part '{name}' in the state '{State}' because '{Object.Name}' has no such part.");
            return null;
        }

        part = new AnimatedPart(partObject);
        _parts[name] = part;
        return part;
    }

    private static SceneObject? FindDescendant(SceneObject parent, string name)
    {
        foreach (var child in parent.Children)
        {
            var found = child.Name == name ? child : FindDescendant(child, name);
            if (found != null)
            {
                return found;
            }
        }

        return null;
    }
}
