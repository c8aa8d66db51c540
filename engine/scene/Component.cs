using System.Collections;
using System.Reflection;

namespace Nexo;

/// <summary>Adds behaviour to a scene object. Derived classes override the callbacks that they need.</summary>
/// <remarks>Callbacks are called on the main thread. An exception in a callback is logged and does not affect other callbacks.</remarks>
public abstract class Component
{
    private static readonly Dictionary<Type, Callbacks> CallbacksByType = [];
    private SceneObject? _object;
    private int _lastInvisibleFrame;
    private bool _enabled = true;
    private bool _isDestroyed;

    [Flags]
    internal enum Callbacks
    {
        None = 0,
        Start = 1,
        Update = 2,
        LateUpdate = 4,
    }

    /// <summary>The object that this component belongs to.</summary>
    public SceneObject Object => _object ?? throw new InvalidOperationException($"This {GetType().Name} has not been added to an object.");

    /// <summary>Whether the component and its object still exist.</summary>
    public bool IsAlive => _object is { IsAlive: true } && !IsRemoved;

    /// <summary>Whether the component itself is enabled. Disabled components are not updated.</summary>
    public bool Enabled
    {
        get => _enabled;
        set
        {
            if (_enabled != value)
            {
                _enabled = value;
                RefreshActive();
                OnEnabledChanged();
            }
        }
    }

    /// <summary>Whether the component exists, is enabled and belongs to an object that is active in the hierarchy.</summary>
    public bool IsActive { get; private set; }

    internal bool IsCreated { get; private set; }

    internal bool IsStarted { get; private set; }

    /// <summary>Whether the component has been removed. Removed components are destroyed at the end of the frame at the latest.</summary>
    internal bool IsRemoved { get; private set; }

    /// <summary>Returns whether the component was already visible in the frame with the given number.</summary>
    internal bool WasVisibleIn(int frame) => _lastInvisibleFrame < frame;

    /// <summary>Marks the component as already visible, because it replaces a component that looked the same.</summary>
    internal void MarkAsVisible() => _lastInvisibleFrame = -1;

    internal Callbacks OverriddenCallbacks { get; private set; }

    /// <summary>
    /// Starts a coroutine that stops when this component is destroyed or its object becomes inactive. Its first step runs immediately.
    /// </summary>
    public Coroutine StartCoroutine(IEnumerator steps) => Coroutines.Start(this, steps);

    /// <summary>Stops all coroutines of this component.</summary>
    public void StopCoroutines() => Coroutines.StopAll(this);

    /// <summary>Removes the component. It counts as removed immediately, but remains on the object until the end of the frame.</summary>
    public void Remove()
    {
        if (IsAlive)
        {
            IsRemoved = true;
            RefreshActive();
            OnEnabledChanged();
            Scene.DestroyAtEndOfFrame(this);
        }
    }

    /// <summary>
    /// Called once when the object is active for the first time, inside the call that adds the component or activates the object.
    /// </summary>
    protected virtual void OnCreated()
    {
    }

    protected virtual void OnEnabled()
    {
    }

    /// <summary>Called once before the first update, but never inside the call that created the component.</summary>
    protected virtual void OnStart()
    {
    }

    /// <summary>Called in every frame, in the order in which the components were created.</summary>
    protected virtual void OnUpdate()
    {
    }

    /// <summary>Called in every frame after all updates, coroutines and tweens.</summary>
    protected virtual void OnLateUpdate()
    {
    }

    protected virtual void OnDisabled()
    {
    }

    /// <summary>Called once when the component has been removed. Not called if <see cref="OnCreated"/> was never called.</summary>
    protected virtual void OnDestroyed()
    {
    }

    /// <summary>Called between frames when the program has been paused or resumed.</summary>
    protected virtual void OnPause(bool paused)
    {
    }

    protected virtual void OnFocus(bool focused)
    {
    }

    /// <summary>Called when the program quits, before any object of the scene is destroyed.</summary>
    protected virtual void OnQuit()
    {
    }

    internal void Attach(SceneObject owner)
    {
        _object = owner;
        OverriddenCallbacks = GetOverriddenCallbacks(GetType());
        OnAttached();
    }

    /// <summary>Called when the component has been added, even if the object is inactive. Only engine components override this.</summary>
    internal virtual void OnAttached()
    {
    }

    /// <summary>Called when the component has been enabled, disabled or removed.</summary>
    internal virtual void OnEnabledChanged()
    {
    }

    /// <summary>
    /// Calls <see cref="OnCreated"/>, <see cref="OnEnabled"/> or <see cref="OnDisabled"/> if the component has become active or inactive.
    /// </summary>
    internal void RefreshActive()
    {
        if (_object == null)
        {
            return;
        }

        var isObjectActive = _object.IsAlive && _object.ActiveInHierarchy;
        if (isObjectActive && !IsCreated && !IsRemoved)
        {
            IsCreated = true;
            Scene.Register(this);
            SafeInvoker.Run(static component => component.OnCreated(), this);
        }

        // The callback may have changed the object, so its state is read again.
        var isActive = IsCreated && _enabled && !IsRemoved && _object.IsAlive && _object.ActiveInHierarchy;
        if (isActive != IsActive)
        {
            IsActive = isActive;

            // A component that has become active first appears in the next frame.
            _lastInvisibleFrame = Rendering.FrameNumber;
            SafeInvoker.Run(isActive ? static component => component.OnEnabled() : static component => component.OnDisabled(), this);
        }

        if (!isObjectActive || IsRemoved)
        {
            Coroutines.StopAll(this);
        }
    }

    internal void RunStart()
    {
        IsStarted = true;
        if ((OverriddenCallbacks & Callbacks.Start) != 0)
        {
            SafeInvoker.Run(static component => component.OnStart(), this);
        }
    }

    internal void RunUpdate() => SafeInvoker.Run(static component => component.OnUpdate(), this);

    internal void RunLateUpdate() => SafeInvoker.Run(static component => component.OnLateUpdate(), this);

    internal void RunPause(bool isPaused) =>
        SafeInvoker.Run(isPaused ? static component => component.OnPause(true) : static component => component.OnPause(false), this);

    internal void RunFocus(bool hasFocus) =>
        SafeInvoker.Run(hasFocus ? static component => component.OnFocus(true) : static component => component.OnFocus(false), this);

    internal void RunQuit() => SafeInvoker.Run(static component => component.OnQuit(), this);

    internal void CompleteDestruction()
    {
        if (_isDestroyed)
        {
            return;
        }

        _isDestroyed = true;
        IsRemoved = true;
        Scene.OnComponentDestroyed();
        RefreshActive();
        if (IsCreated)
        {
            SafeInvoker.Run(static component => component.OnDestroyed(), this);
        }
    }

    private static Callbacks GetOverriddenCallbacks(Type type)
    {
        if (!CallbacksByType.TryGetValue(type, out var callbacks))
        {
            callbacks = GetIfOverridden(type, nameof(OnStart), Callbacks.Start)
                | GetIfOverridden(type, nameof(OnUpdate), Callbacks.Update)
                | GetIfOverridden(type, nameof(OnLateUpdate), Callbacks.LateUpdate);
            CallbacksByType[type] = callbacks;
        }

        return callbacks;
    }

    private static Callbacks GetIfOverridden(Type type, string method, Callbacks callback)
    {
        var declaringType = type.GetMethod(method, BindingFlags.Instance | BindingFlags.NonPublic, [])!.DeclaringType;
        return declaringType == typeof(Component) ? Callbacks.None : callback;
    }
}
