using Nexo;
using Play;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Starts the whole game without a window and lets it come to the farm.</summary>
internal static class HeadlessFarm
{
    /// <param name="tune">Changes the balance data before the farm is made of it.</param>
    /// <param name="folder">Where the game is saved; a folder of its own if none is given.</param>
    public static HeadlessHost Start(Action<ConfigData>? tune = null, string? folder = null)
    {
        var host = new HeadlessHost(Quietly.Begin, folder);
        while (!ServiceLocator.Instance.HasService<IPersistencyService>())
        {
            host.RunFrames();
        }

        tune?.Invoke(ConfigUtils.config);
        NewPlayer.AcceptTerms(host);
        while (!SavedGame.HasFarm)
        {
            host.RunFrames();
        }

        host.RunFrames(60);
        return host;
    }
}
