using Quenza.Qdk.Services.Common;

namespace Quenza.Authentication.Impl;

/// <summary>Stores nothing. Used if single sign-on is disabled.</summary>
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
