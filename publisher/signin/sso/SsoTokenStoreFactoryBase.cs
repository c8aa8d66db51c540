using Quenza.Core.Util;

namespace Quenza.Authentication;

/// <summary>Chooses where single-sign-on tokens are kept.</summary>
public abstract class SsoTokenStoreFactoryBase
{
    public abstract SsoTokenStoreBase CreateTokenStore(PreferencesBase preferences, string appId, bool disableSso);
}
