using Quenza.Core.Util;

namespace Quenza.Authentication;

/// <summary>Creates the store for single sign-on tokens.</summary>
public abstract class SsoTokenStoreFactoryBase
{
    public abstract SsoTokenStoreBase CreateTokenStore(PreferencesBase preferences, string appId, bool disableSso);
}
