namespace Vrelworks.Framework.Services.Qdk;

public class VPostGetAuthTokenRequest : VApiBaseRequest
{
    public override string UrlPath => VQH4CommonConsts.VApi.PathPostGetAuthToken;
}

public class VPostGetIntegrationAuthTokenRequest : VApiBaseRequest
{
    public override string UrlPath => VQH4CommonConsts.VApi.PathPostGetIntegrationAuthToken;
}

public class VPostGetIAPCatalogsRequest : VApiBaseRequest
{
    public override string UrlPath => VQH4CommonConsts.VApi.PathPostGetCatalogData;
}

public class VPostIAPScreenRequest : VApiBaseRequest
{
    public override string UrlPath => VQH4CommonConsts.VApi.PathPostIAPScreen;
}
