/*
 * Gives the framework a platform-neutral way to subscribe to life-cycle events. The factory
 * returns the Nexo adapter, whose construction finds or creates the broadcaster component in the
 * scene. Each setter logs through the abstract base and then passes the handler to the
 * broadcaster, which invokes it when the engine raises the event. The broadcaster keeps one
 * handler per event, so setting another replaces the previous one, and null removes it.
 */
using Vrelworks.Framework.Core.PlatformUtils.Common.Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.Adapter
{
    /// <summary>Forwards the platform's life-cycle events to handlers.</summary>
    public interface IAppLifeCycleAdapter : IDisposable
    {
        void SetOnPauseHandler(Action? handler);

        void SetOnResumeHandler(Action? handler);

        void SetOnGainFocusHandler(Action? handler);

        void SetOnLooseFocusHandler(Action? handler);

        void SetOnQuitHandler(Action? handler);

        void SetOnInternetAvailabilityHandler(Action<bool>? handler);

        /// <summary>
        /// Runs the callback once, during a late update; to run again it must be enqueued again.
        /// </summary>
        void EnqueueLateUpdateCallback(Action callback);
    }

    /// <summary>
    /// The setters here only log and drop the handler, so a subclass must override them to store or
    /// forward it.
    /// </summary>
    public abstract class AppLifeCycleAdapterAbstract : IAppLifeCycleAdapter
    {
        private readonly Logger _logger;

        /// <summary>
        /// Uses the runtime type, so messages appear under the concrete adapter's name.
        /// </summary>
        protected AppLifeCycleAdapterAbstract() => _logger = Logger.Factory.Create(GetType());

        public virtual void SetOnPauseHandler(Action? handler) => _logger.Debug("Setting onPause handler.");

        public virtual void SetOnResumeHandler(Action? handler) => _logger.Debug("Setting onResume handler.");

        public virtual void SetOnGainFocusHandler(Action? handler) => _logger.Debug("Setting onGainFocus handler.");

        public virtual void SetOnLooseFocusHandler(Action? handler) => _logger.Debug("Setting onLooseFocus handler.");

        public virtual void SetOnQuitHandler(Action? handler) => _logger.Debug("Setting onQuit handler.");

        public virtual void SetOnInternetAvailabilityHandler(Action<bool>? handler) =>
            _logger.Debug("Setting OnInternetAvailability handler.");

        public abstract void EnqueueLateUpdateCallback(Action callback);

        /// <summary>
        /// An override should call this after its own cleanup, because it also turns off any
        /// finalizer that a subclass declares.
        /// </summary>
        public virtual void Dispose() => GC.SuppressFinalize(this);
    }

    public static class AppLifeCycleAdapterFactory
    {
        public static IAppLifeCycleAdapter Create() => new Nexo.AppLifeCycleAdapterNexo();
    }
}

namespace Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.Adapter.Nexo
{
    /// <summary>Receives the life-cycle events from the engine's scene component.</summary>
    public sealed class AppLifeCycleAdapterNexo : AppLifeCycleAdapterAbstract
    {
        /// <summary>
        /// Adapters created while the scene object exists share its component, so they also share
        /// its handlers.
        /// </summary>
        private readonly NexoPlatformBroadcaster _broadcaster = NexoPlatformBroadcaster.Initialize();

        public override void SetOnPauseHandler(Action? handler)
        {
            base.SetOnPauseHandler(handler);
            _broadcaster.SetPauseHandler(handler);
        }

        public override void SetOnResumeHandler(Action? handler)
        {
            base.SetOnResumeHandler(handler);
            _broadcaster.SetResumeHandler(handler);
        }

        public override void SetOnGainFocusHandler(Action? handler)
        {
            base.SetOnGainFocusHandler(handler);
            _broadcaster.SetGainFocusHandler(handler);
        }

        public override void SetOnLooseFocusHandler(Action? handler)
        {
            base.SetOnLooseFocusHandler(handler);
            _broadcaster.SetLooseFocusHandler(handler);
        }

        public override void SetOnQuitHandler(Action? handler)
        {
            base.SetOnQuitHandler(handler);
            _broadcaster.SetQuitHandler(handler);
        }

        /// <summary>
        /// Besides storing the handler, this starts the periodic check, or stops it if the handler
        /// is null.
        /// </summary>
        public override void SetOnInternetAvailabilityHandler(Action<bool>? handler)
        {
            base.SetOnInternetAvailabilityHandler(handler);
            _broadcaster.SetOnInternetAvailabilityHandler(handler);
        }

        public override void EnqueueLateUpdateCallback(Action callback) => _broadcaster.EnqueueLateUpdateAction(callback);

        public override void Dispose()
        {
            // Ends the connection check but leaves the other handlers registered, as the component
            // outlives this adapter.
            _broadcaster.Dispose();
            base.Dispose();
        }
    }
}
