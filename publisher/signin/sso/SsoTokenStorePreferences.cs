using Quenza.Core.ErrorHandling;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Authentication.Impl;

/// <summary>Stores single sign-on (SSO) tokens in the preferences, which are encrypted.</summary>
public sealed class SsoTokenStorePreferences(PreferencesBase? preferences, string? appId, string? preferencesKey) : SsoTokenStoreBase
{
    public const string DefaultPreferencesKey = "quenza_sso_tokens_v2";

    private readonly PreferencesRecordStore<SsoTokenInfo, Qid>? _storedTokens = PreferencesRecordStore<SsoTokenInfo, Qid>.Create(
        preferences,
        appId,
        preferencesKey,
        SsoTokenInfo.Parse,
        static token => token.ToJson(),
        static token => token.UserAccount?.Id ?? default);

    private bool _isDisposed;

    public SsoTokenStorePreferences(PreferencesBase? preferences, string? appId)
        : this(preferences, appId, DefaultPreferencesKey)
    {
    }

    private PreferencesRecordStore<SsoTokenInfo, Qid>? StoredTokens =>
        Preconditions.False(_isDisposed, "isDisposed") ? _storedTokens : null;

    public override IReadOnlyList<SsoTokenInfo>? Get() => StoredTokens?.Read().AsReadOnly();

    public override void Save(SsoTokenInfo? ssoTokenInfo)
    {
        if (Preconditions.NotNull(ssoTokenInfo, "ssoTokenInfoToSave"))
        {
            StoredTokens?.Save(ssoTokenInfo!);
        }
    }

    public override void Delete(Qid userAccountId) => StoredTokens?.Delete(userAccountId);

    public override void DeleteAll() => StoredTokens?.DeleteAll();

    protected override void Dispose(bool disposing) => _isDisposed |= disposing;
}
