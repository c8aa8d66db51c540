using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Request;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>A request to the studio's backend that stores the players' IDs on other networks.</summary>
public abstract class QIdentityMigrationRequestBase : URBaseRequest
{
    public override string? BaseUrl => ApplicationInfo.Environment switch
    {
        Environment.Staging or Environment.Production => "https://logins.vrelworks.example",
        Environment.Development or Environment.Test => "https://trial.logins.vrelworks.example",
        _ => null,
    };
}

public class VPostGetUserAuthenticationsRequest : QIdentityMigrationRequestBase
{
    public override string UrlPath => "/get-user-authentications";
}

public class VPostSaveUserAuthenticationsRequest : QIdentityMigrationRequestBase
{
    public override string UrlPath => "/save-user-authentication";
}
