using Vrelworks.Framework.Core.PlatformUtils.Common.Nexo;
using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.Adapter
{
    /// <summary>Brings the platform's life-cycle callbacks to the manager.</summary>
    public interface IAppLifeCycleAdapter : IDisposable
    {
        void SetOnPauseHandler(Action? handler);

        void SetOnResumeHandler(Action? handler);

        void SetOnGainFocusHandler(Action? handler);

        void SetOnLooseFocusHandler(Action? handler);

        void SetOnQuitHandler(Action? handler);

        void SetOnInternetAvailabilityHandler(Action<bool>? handler);

        void EnqueueLateUpdateCallback(Action callback);
    }

    public static class AppLifeCycleAdapterFactory
    {
        public static IAppLifeCycleAdapter Create() => new Nexo.AppLifeCycleAdapterNexo();
    }
}

namespace Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle.Adapter.Nexo
{
    /// <summary>The adapter over the engine's scene component.</summary>
    public sealed class AppLifeCycleAdapterNexo : IAppLifeCycleAdapter
    {
        private readonly Logger _logger = Logger.Factory.Create<AppLifeCycleAdapterNexo>();
        private readonly NexoPlatformBroadcaster _broadcaster = NexoPlatformBroadcaster.Initialize();

        public void SetOnPauseHandler(Action? handler)
        {
            _logger.Debug("Setting onPause handler.");
            _broadcaster.SetPauseHandler(handler);
        }

        public void SetOnResumeHandler(Action? handler)
        {
            _logger.Debug("Setting onResume handler.");
            _broadcaster.SetResumeHandler(handler);
        }

        public void SetOnGainFocusHandler(Action? handler)
        {
            _logger.Debug("Setting onGainFocus handler.");
            _broadcaster.SetGainFocusHandler(handler);
        }

        public void SetOnLooseFocusHandler(Action? handler)
        {
            _logger.Debug("Setting onLooseFocus handler.");
            _broadcaster.SetLooseFocusHandler(handler);
        }

        public void SetOnQuitHandler(Action? handler)
        {
            _logger.Debug("Setting onQuit handler.");
            _broadcaster.SetQuitHandler(handler);
        }

        public void SetOnInternetAvailabilityHandler(Action<bool>? handler)
        {
            _logger.Debug("Setting OnInternetAvailability handler.");
            _broadcaster.SetOnInternetAvailabilityHandler(handler);
        }

        public void EnqueueLateUpdateCallback(Action callback) => _broadcaster.EnqueueLateUpdateAction(callback);

        public void Dispose() => _broadcaster.Dispose();
    }
}
