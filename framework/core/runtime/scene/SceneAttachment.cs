/*
 * Gives plain classes access to one shared component, which GetInstance creates on demand in its
 * own scene object and keeps across scenes. Static methods add listeners to that component or
 * start coroutines on it. OnUpdate calls the update listeners, and the pause event of
 * AppLifeCycleManager, subscribed to while the component is enabled, reaches the pause listeners.
 * CoroutineController offers the coroutine methods behind an interface and holds no state of its
 * own.
 */
using System.Collections;
using Nexo;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.Scene
{
    /// <summary>Provides frame updates, pause notifications and coroutines to code that is not a scene component.</summary>
    public sealed class SceneAttachment : Component
    {
        private const string ObjectName = "_SceneAttachment";
        private static SceneAttachment? _instance;
        private static SceneObject? _container;

        private readonly Logger _logger = Logger.Factory.Create<SceneAttachment>();
        /// <summary>
        /// Both lists belong to the component, so a new component created by GetInstance starts
        /// without listeners.
        /// </summary>
        private readonly List<Action<bool>> _pauseListeners = [];
        private readonly List<Action> _updateListeners = [];

        static SceneAttachment() => StaticState.OnReset(static () =>
        {
            _instance = null;
            _container = null;
        });

        public static SceneAttachment GetInstance()
        {
            if (!_instance.Exists())
            {
                _container?.Destroy();
                _container = SceneObject.Create(ObjectName);
                _container.KeepAcrossScenes();
                _instance = _container.Add<SceneAttachment>();
            }

            return _instance;
        }

        public static void AddPauseListener(Action<bool> listener) => AddIfMissing(GetInstance()._pauseListeners, listener);

        public static void RemovePauseListener(Action<bool> listener) => GetInstance()._pauseListeners.Remove(listener);

        public static void AddUpdateListener(Action listener) => AddIfMissing(GetInstance()._updateListeners, listener);

        public static void RemoveUpdateListener(Action listener) => GetInstance()._updateListeners.Remove(listener);

        /// <summary>
        /// The type is qualified because the plain name Coroutine would resolve to the namespace
        /// Vrelworks.Framework.Core.Coroutine.
        /// </summary>
        public static Nexo.Coroutine AttachCoroutine(IEnumerator coroutine) => GetInstance().StartCoroutine(coroutine);

        public static void KillCoroutine(Nexo.Coroutine? handle) => handle?.Stop();

        /// <summary>
        /// This includes coroutines started through CoroutineController, since they run on the same
        /// component.
        /// </summary>
        public static void KillAllCoroutines() => GetInstance().StopCoroutines();

        protected override void OnEnabled()
        {
            _logger.Debug("Registering new AppLifeCycleManager events.");
            // Needed because AppLifeCycleManager does not reconnect by itself after Dispose or a
            // reset.
            AppLifeCycleManager.Initialize();
            AppLifeCycleManager.OnPauseStateChanged += HandleApplicationPauseStatus;
        }

        protected override void OnDisabled()
        {
            _logger.Debug("Unregistering new AppLifeCycleManager events.");
            // The event is static, so it would otherwise keep a reference to this component, and
            // enabling the component again would add the handler twice.
            AppLifeCycleManager.OnPauseStateChanged -= HandleApplicationPauseStatus;
        }

        protected override void OnUpdate()
        {
            if (_updateListeners.Count == 0)
            {
                return;
            }

            // The copy lets listeners add or remove listeners. Changes apply from the next frame,
            // so a listener removed by an earlier one still runs in this frame.
            foreach (var listener in _updateListeners.ToArray())
            {
                listener();
            }
        }

        private static void AddIfMissing<T>(List<T> listeners, T listener)
        {
            // Delegates are equal if they have the same method and target, so adding the same
            // method of one object twice registers it once, and a single removal is enough.
            if (!listeners.Contains(listener))
            {
                listeners.Add(listener);
            }
        }

        private void HandleApplicationPauseStatus(object? sender, PauseStateChangeEventArgs args)
        {
            _logger.Debug("AppLifeCycleManager OnPauseStateChanged invoked: {0}.", args.IsPaused);
            foreach (var listener in _pauseListeners.ToArray())
            {
                SafeInvoker.Run(listener, args.IsPaused);
            }
        }
    }
}

namespace Vrelworks.Framework.Core.Coroutine
{
    /// <summary>Starts and stops coroutines.</summary>
    public interface ICoroutineController
    {
        Nexo.Coroutine Start(IEnumerator coroutine);

        void Stop(Nexo.Coroutine? handle);
    }

    public class CoroutineController : ICoroutineController
    {
        public Nexo.Coroutine Start(IEnumerator coroutine) => Scene.SceneAttachment.AttachCoroutine(coroutine);

        public void Stop(Nexo.Coroutine? handle) => Scene.SceneAttachment.KillCoroutine(handle);
    }
}
