using Quenza.Core.Util;

namespace Quenza.Authentication.Impl;

/// <summary>
/// Creates a token store that the publisher's apps share, or one in the preferences if the device does not support sharing.
/// </summary>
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
