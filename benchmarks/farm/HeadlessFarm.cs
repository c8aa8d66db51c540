using Game;
using Nexo;
using Play;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Orchado;

namespace Benchmarks;

/// <summary>Starts the whole game without a window, lets it come to the farm, and keeps its log off the console, where it would bury the results.</summary>
internal static class HeadlessFarm
{
    /// <param name="tune">Changes the balance data before the farm is made of it.</param>
    /// <param name="folder">Where the game is saved; a folder of its own if none is given.</param>
    public static HeadlessHost Start(Action<ConfigData>? tune = null, string? folder = null)
    {
        var host = new HeadlessHost(
            static () =>
            {
                EngineConsole.IsPrinted = static (_, _) => false;
                FirstScene.Build();
            },
            folder);
        while (!ServiceLocator.Instance.HasService<IPersistencyService>())
        {
            host.Frame();
        }

        tune?.Invoke(ConfigUtils.config);
        NewPlayer.AcceptTerms(host);
        while (!SavedGame.HasFarm)
        {
            host.Frame();
        }

        host.Frame(60);
        return host;
    }
}
