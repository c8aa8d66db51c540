using Quenza.Core.ErrorHandling;

namespace Quenza.Authentication.Impl;

/// <summary>Stores a single token in a store that supports several.</summary>
public sealed class SingularSsoTokenStoreWrappingMultiple(SsoTokenStoreBase? ssoTokenStore) : SingularSsoTokenStoreBase
{
    private readonly SsoTokenStoreBase? _tokenStore = Preconditions.NotNull(ssoTokenStore, "ssoTokenStore") ? ssoTokenStore : null;
    private bool _isDisposed;

    public override SsoTokenInfo? Get() =>
        _isDisposed ? null : _tokenStore?.Get()?.MaxBy(static info => info.SsoToken?.IssuedAt ?? default);

    public override void Save(SsoTokenInfo? ssoTokenInfo)
    {
        var checks = default(MultiPreconditions);
        checks.NotNull(ssoTokenInfo, "ssoTokenInfo");
        checks.False(_isDisposed, "isDisposed");
        if (checks.IsSuccessful)
        {
            _tokenStore?.DeleteAll();
            _tokenStore?.Save(ssoTokenInfo);
        }
    }

    public override void Delete()
    {
        if (!_isDisposed)
        {
            _tokenStore?.DeleteAll();
        }
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing && !_isDisposed)
        {
            _isDisposed = true;
            _tokenStore?.Dispose();
        }
    }
}
