using Quenza.Core.Util;

namespace Quenza.Authentication.Impl;

/// <summary>Keeps the tokens where all apps of the device can see them if it offers such a place, else in the preferences.</summary>
public sealed class SsoTokenStoreFactory : SsoTokenStoreFactoryBase
{
    public override SsoTokenStoreBase CreateTokenStore(PreferencesBase preferences, string appId, bool disableSso) =>
        disableSso ? new SsoTokenStoreNoOp()
        : ReflectionHelper.TryResolve<SsoTokenStoreBase>("Quenza.Authentication.Impl.SsoTokenStoreAndroid", out var store) ? store
        : new SsoTokenStorePreferences(preferences, appId);
}
