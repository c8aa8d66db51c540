using Quenza.Qdk.Services.Common;

namespace Quenza.Authentication.Impl;

/// <summary>Keeps nothing: single sign-on is off.</summary>
public sealed class SsoTokenStoreNoOp : SsoTokenStoreBase
{
    public override IReadOnlyList<SsoTokenInfo> Get() => [];

    public override void Save(SsoTokenInfo? ssoTokenInfo)
    {
    }

    public override void Delete(Qid userAccountId)
    {
    }

    public override void DeleteAll()
    {
    }

    protected override void Dispose(bool disposing)
    {
    }
}
