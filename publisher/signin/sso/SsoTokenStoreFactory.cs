using Quenza.Core.Util;

namespace Quenza.Authentication.Impl;

/// <summary>Creates the token store: shared between the publisher's apps if the device supports it, otherwise in the preferences.</summary>
public sealed class SsoTokenStoreFactory : SsoTokenStoreFactoryBase
{
    private const string AndroidStoreType = "Quenza.Authentication.Impl.SsoTokenStoreAndroid";

    public override SsoTokenStoreBase CreateTokenStore(PreferencesBase preferences, string appId, bool disableSso)
    {
        if (disableSso)
        {
            return new SsoTokenStoreNoOp();
        }

        return ReflectionHelper.TryResolve<SsoTokenStoreBase>(AndroidStoreType, out var androidStore)
            ? androidStore
            : new SsoTokenStorePreferences(preferences, appId);
    }
}
