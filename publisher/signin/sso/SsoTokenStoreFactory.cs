using Quenza.Core.Util;

namespace Quenza.Authentication.Impl;

/// <summary>Creates the token store: shared between apps on Android, otherwise in the preferences.</summary>
public sealed class SsoTokenStoreFactory : SsoTokenStoreFactoryBase
{
    public override SsoTokenStoreBase CreateTokenStore(PreferencesBase preferences, string appId, bool disableSso) =>
        disableSso ? new SsoTokenStoreNoOp()
        : ReflectionHelper.TryResolve<SsoTokenStoreBase>("Quenza.Authentication.Impl.SsoTokenStoreAndroid", out var store) ? store
        : new SsoTokenStorePreferences(preferences, appId);
}
