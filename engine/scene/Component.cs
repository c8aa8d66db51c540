using System.Collections;
using System.Reflection;

namespace Nexo;

/// <summary>
/// A piece of behaviour on a scene object. Derived classes override the callbacks they need; the engine calls them on the
/// main thread, and an exception ends only the callback that threw it.
/// </summary>
public abstract class Component
{
    private static readonly Dictionary<Type, Callbacks> Known = [];
    private SceneObject? _object;
    private int _hiddenUntil;
    private bool _enabled = true;
    private bool _isGone;

    [Flags]
    internal enum Callbacks
    {
        None = 0,
        Start = 1,
        Update = 2,
        LateUpdate = 4,
    }

    /// <summary>The object that carries this component.</summary>
    public SceneObject Object => _object ?? throw new InvalidOperationException($"{GetType().Name} is on no object.");

    /// <summary>Whether the component and its object still exist.</summary>
    public bool IsAlive => _object is { IsAlive: true } && !IsRemoved;

    /// <summary>Switches the component without its object; a switched-off component gets no frames.</summary>
    public bool Enabled
    {
        get => _enabled;
        set
        {
            if (_enabled != value)
            {
                _enabled = value;
                RefreshActive();
                OnSwitched();
            }
        }
    }

    /// <summary>Alive, switched on, and on an object that is active in the hierarchy.</summary>
    public bool IsActive { get; private set; }

    internal bool IsCreated { get; private set; }

    internal bool IsStarted { get; private set; }

    internal bool IsRemoved { get; private set; }

    /// <summary>Whether it was there already in a picture of that number.</summary>
    internal bool IsIn(int picture) => _hiddenUntil < picture;

    /// <summary>Called for a component that looks like what was there before, and so is nothing new to the player.</summary>
    internal void WasSeen() => _hiddenUntil = -1;

    internal Callbacks Overridden { get; private set; }

    /// <summary>Runs a routine until it ends or this component's object is deactivated or destroyed; its first step runs inside this call.</summary>
    public Routine StartRoutine(IEnumerator steps) => Routines.Start(this, steps);

    /// <summary>Ends all routines of this component.</summary>
    public void StopRoutines() => Routines.StopAll(this);

    /// <summary>Takes this component off its object at the end of the frame; it reads as missing at once.</summary>
    public void Remove()
    {
        if (IsAlive)
        {
            IsRemoved = true;
            RefreshActive();
            OnSwitched();
            Scene.Discard(this);
        }
    }

    /// <summary>Called once, when the object is first active: inside the call that adds the component or activates the object.</summary>
    protected virtual void OnCreated()
    {
    }

    protected virtual void OnEnabled()
    {
    }

    /// <summary>Called once before the first frame of the component, never inside the call that created it.</summary>
    protected virtual void OnStart()
    {
    }

    /// <summary>Called once a frame, in the order in which components were created.</summary>
    protected virtual void OnUpdate()
    {
    }

    /// <summary>Called once a frame after all updates, routines and tweens.</summary>
    protected virtual void OnLateUpdate()
    {
    }

    protected virtual void OnDisabled()
    {
    }

    /// <summary>Called once when the component is gone, if it was ever created.</summary>
    protected virtual void OnDestroyed()
    {
    }

    /// <summary>The program was paused (true) or resumed (false); always between frames.</summary>
    protected virtual void OnPause(bool paused)
    {
    }

    protected virtual void OnFocus(bool focused)
    {
    }

    /// <summary>The program ends; called before anything is destroyed.</summary>
    protected virtual void OnQuit()
    {
    }

    internal void Attach(SceneObject owner)
    {
        _object = owner;
        Overridden = CallbacksOf(GetType());
        OnAttached();
    }

    /// <summary>For the engine's own kinds, which must work on objects that were never active.</summary>
    internal virtual void OnAttached()
    {
    }

    /// <summary>Called when the component was switched on or off by itself, or removed.</summary>
    internal virtual void OnSwitched()
    {
    }

    /// <summary>Brings created, enabled and disabled callbacks in line with the present state.</summary>
    internal void RefreshActive()
    {
        if (_object == null)
        {
            return;
        }

        var objectActive = _object.IsAlive && _object.ActiveInHierarchy;
        if (objectActive && !IsCreated && !IsRemoved)
        {
            IsCreated = true;
            Scene.Register(this);
            Guard.Run(static c => c.OnCreated(), this);
        }

        var active = IsCreated && _enabled && !IsRemoved && _object.IsAlive && _object.ActiveInHierarchy;
        if (active != IsActive)
        {
            IsActive = active;
            _hiddenUntil = Drawing.Number;
            Guard.Run(active ? static c => c.OnEnabled() : static c => c.OnDisabled(), this);
        }

        if (!objectActive || IsRemoved)
        {
            Routines.StopAll(this);
        }
    }

    internal void RunStart()
    {
        IsStarted = true;
        if ((Overridden & Callbacks.Start) != 0)
        {
            Guard.Run(static c => c.OnStart(), this);
        }
    }

    internal void RunUpdate() => Guard.Run(static c => c.OnUpdate(), this);

    internal void RunLateUpdate() => Guard.Run(static c => c.OnLateUpdate(), this);

    internal void RunPause(bool paused) => Guard.Run(paused ? static c => c.OnPause(true) : static c => c.OnPause(false), this);

    internal void RunFocus(bool focused) => Guard.Run(focused ? static c => c.OnFocus(true) : static c => c.OnFocus(false), this);

    internal void RunQuit() => Guard.Run(static c => c.OnQuit(), this);

    internal void RunDestroyed()
    {
        if (_isGone)
        {
            return;
        }

        _isGone = IsRemoved = true;
        Scene.Gone();
        RefreshActive();
        if (IsCreated)
        {
            Guard.Run(static c => c.OnDestroyed(), this);
        }
    }

    private static Callbacks CallbacksOf(Type type)
    {
        if (!Known.TryGetValue(type, out var callbacks))
        {
            callbacks = Overrides(type, nameof(OnStart), Callbacks.Start)
                | Overrides(type, nameof(OnUpdate), Callbacks.Update)
                | Overrides(type, nameof(OnLateUpdate), Callbacks.LateUpdate);
            Known[type] = callbacks;
        }

        return callbacks;
    }

    private static Callbacks Overrides(Type type, string method, Callbacks callback) =>
        type.GetMethod(method, BindingFlags.Instance | BindingFlags.NonPublic, [])!.DeclaringType != typeof(Component) ? callback : Callbacks.None;
}
