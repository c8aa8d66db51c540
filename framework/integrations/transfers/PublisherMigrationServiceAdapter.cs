using Vrelworks.Framework.Core.Coroutine;
using Vrelworks.Framework.Core.Infra;
using Vrelworks.Framework.Core.Network.Http;
using Vrelworks.Framework.Core.Network.Rest;
using Vrelworks.Framework.Core.Network.Rest.Response;
using Vrelworks.Framework.Services.Facebook;
using Api = Vrelworks.Framework.Services.AppleSignIn.AppleSignInServiceConsts.PublisherMigration.Api;
using Environment = Vrelworks.Framework.Core.Infra.Environment;

namespace Vrelworks.Framework.Services.AppleSignIn;

/// <summary>Sends requests to the backend that stores the players' new Apple identifiers.</summary>
public interface IPublisherMigrationServiceAdapter
{
    void Authenticate(
        AuthenticateRequest request,
        RestConsts.InternalSuccessHandler<AuthenticateResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation = false);

    void GetSIWATransfersForUser(
        GetSIWATransfersRequest request,
        RestConsts.InternalSuccessHandler<GetSIWATransfersResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation = false);

    void CompleteSIWATransfersForUser(
        CompleteSIWATransfersRequest request,
        RestConsts.InternalSuccessHandler<CompleteSIWATransfersResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation = false);
}

/// <inheritdoc cref="IPublisherMigrationServiceAdapter"/>
public class PublisherMigrationServiceAdapter : AbstractApiAdapter, IPublisherMigrationServiceAdapter
{
    private const string ProductionUrl = "https://transfers.vrelworks.example";
    private const string TrialUrl = "https://trial.transfers.vrelworks.example";

    public PublisherMigrationServiceAdapter()
        : base(new RestAdapterData(
            SocialNetworkServicesConsts.ContextName,
            SocialNetworkServicesConsts.SdkVersion,
            Secrets.Get("transfers-secret"),
            new Dictionary<Environment, string>
            {
                [Environment.Development] = TrialUrl,
                [Environment.Test] = TrialUrl,
                [Environment.Staging] = TrialUrl,
                [Environment.Production] = ProductionUrl,
            })) => httpAdapter = new NexoWebRequestHttpAdapter(new CoroutineController(), Api.HttpTimeout);

    public void Authenticate(
        AuthenticateRequest request,
        RestConsts.InternalSuccessHandler<AuthenticateResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation = false) =>
        Post(request, Api.EndPointAuthenticate, successHandler, errorHandler, skipValidation);

    public void GetSIWATransfersForUser(
        GetSIWATransfersRequest request,
        RestConsts.InternalSuccessHandler<GetSIWATransfersResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation = false) =>
        PostWithAuthentication(request, Api.EndPointGetSIWATransfers, successHandler, errorHandler, skipValidation);

    public void CompleteSIWATransfersForUser(
        CompleteSIWATransfersRequest request,
        RestConsts.InternalSuccessHandler<CompleteSIWATransfersResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation = false) =>
        PostWithAuthentication(request, Api.EndPointCompleteSIWATransfers, successHandler, errorHandler, skipValidation);

    private void PostWithAuthentication<TResponse>(
        TransferRequest request,
        string path,
        RestConsts.InternalSuccessHandler<TResponse> successHandler,
        RestConsts.InternalErrorHandler errorHandler,
        bool skipValidation)
        where TResponse : RestBaseResponse
    {
        var headers = new Dictionary<string, string>();
        if (!string.IsNullOrEmpty(request.AuthToken))
        {
            headers["Authorization"] = "Bearer " + request.AuthToken;
        }

        Post(request, path, successHandler, errorHandler, skipValidation, headers);
    }
}
