using Nexo;
using Play;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Starts the whole game without a window and waits until the farm has loaded.</summary>
internal static class HeadlessFarm
{
    /// <param name="changeConfig">Changes the balance data before the farm is created from it.</param>
    /// <param name="folder">The data folder, or null for a temporary folder.</param>
    public static HeadlessHost Start(Action<ConfigData>? changeConfig = null, string? folder = null)
    {
        var host = new HeadlessHost(QuietConsole.StartGame, folder);

        // The balance data is available as soon as the framework has started its first services.
        while (!ServiceLocator.Instance.HasService<IPersistencyService>())
        {
            host.RunFrames();
        }

        changeConfig?.Invoke(ConfigUtils.config);
        NewPlayer.AcceptTerms(host);
        while (!SavedGame.HasFarm)
        {
            host.RunFrames();
        }

        // The first frames after the farm has loaded do additional work, which should not be part of a measurement.
        host.RunFrames(60);
        return host;
    }
}
