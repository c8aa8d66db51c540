using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Qdk;
using Context = Vrelworks.Framework.Services.QuenzaPallix.QuenzaPallixAdapterConsts.Context;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.QuenzaPallix;

public static class QuenzaPallixFactory
{
    private static readonly Logger Logger = Logger.Factory.Create(typeof(QuenzaPallixFactory));

    /// <summary>Creates the adapter that requests experiment variants, as selected in the settings.</summary>
    public static IQuenzaPallixAdapter Create(string appId, string clientId, string? environmentOverride)
    {
        var hasSetting = Settings.GetInstance().TryGet(Context.Name, Context.KeyUseQdkAdapter, out bool useQdkAdapter, out var error);
        if (hasSetting && useQdkAdapter)
        {
            Logger.Debug("Creating new QdkPallixAdapter.");
            return new QdkPallixAdapter(ServiceLocator.Instance.GetService<IQdkService>(), environmentOverride);
        }

        if (error != null)
        {
            Logger.Debug("Context key 'UseQdkAdapter' cannot be fetched: " + error);
        }

        Logger.Debug("Creating legacy 'QuenzaPallixAdapter'.");
        return new QuenzaPallixAdapter(appId, clientId, environmentOverride, QuenzaPallixAdapterConsts.Api.HttpTimeout);
    }
}
