using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.QuenzaPallix;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>
/// Requests the player's experiment variants from the publisher. The requests include the player attributes that the studio's backend has
/// stored.
/// </summary>
public abstract class QuenzaCRMServiceAbstract : AbstractService
{
    [ServiceDependency(typeof(IQidService))]
    protected readonly IQidService? _qidService = null;

    [ServiceDependency(typeof(ICRMService))]
    protected readonly ICRMService? _crmService = null;

    private const string ClientId = "3";
    private const string CustomAttributePrefix = "request.custom.";

    private IQuenzaPallixAdapter? _pallixAdapter;

    /// <summary>Describes the operation in log messages, after the words "Will try".</summary>
    protected abstract string OperationDescription { get; }

    public void Awake()
    {
        var appId = Settings.GetInstance().GetData(CRMServiceConsts.Context.Name, CRMServiceConsts.Context.KeyQuenzaAppId)?.ToString()
            ?? throw VXExceptionHelper.CreateException(VXCoreErrors.ServiceParametersAreNotSetInContext, GetType(), [GetType().Name]);
        _pallixAdapter = QuenzaPallixFactory.Create(appId, ClientId, QuenzaPallixAdapterConsts.EnvironmentName.Development);
    }

    public void Start()
    {
    }

    public void Destroy()
    {
    }

    /// <summary>Returns whether the player has a variant of the experiment.</summary>
    /// <param name="errorCode">The publisher's error code, or null if the result contains none.</param>
    protected bool HasVariant(PallixAssignmentsData? result, out string? errorCode)
    {
        errorCode = result?.error?.code;
        if (result?.error is { } error)
        {
            logger.Info("Pallix Server Error Code: {0} Message: {1}", error.code, error.message);
            return false;
        }

        return !string.IsNullOrEmpty(result?.variant) && result.variables != null;
    }

    /// <param name="onResults">Called with the assignments. Not called if the response contains none.</param>
    protected void RequestAssignments(
        string reqId, PallixGetAssignmentsRequest request, Action<List<PallixAssignmentsData>> onResults, Action onFailure)
    {
        request.attributes ??= [];
        AddServerAttributes(request.attributes, () => _qidService!.Get(SendRequest, HandleMissingQid));

        void SendRequest(string qid) => _pallixAdapter!.GetAssignments(reqId, qid, request, HandleResponse, HandleError);

        void HandleMissingQid()
        {
            logger.Warn("QID retrieval failed");
            onFailure();
        }

        void HandleResponse(string id, PallixGetAssignmentsResponse response, string? rawResponse)
        {
            logger.Info("<color=#00aa00ff>Pallix success: </color>" + rawResponse);
            if (response.data is { Count: > 0 })
            {
                onResults(response.data);
            }
        }

        void HandleError(string id, PallixErrorResponse errorResponse, string? rawResponse)
        {
            logger.Warn("Pallix error, details: {0}", rawResponse);
            onFailure();
        }
    }

    /// <summary>
    /// Adds the player attributes that the studio's backend has stored, if they are enabled and available. Always calls
    /// <paramref name="onCompleted"/>.
    /// </summary>
    private void AddServerAttributes(Dictionary<string, object?> attributes, Action onCompleted)
    {
        if (!_crmService!.IsUserAttributesEnabled())
        {
            logger.Info($"Server user attributes is disabled. Will try {OperationDescription} without server attributes.");
            onCompleted();
            return;
        }

        _crmService.GetServerUserAttributes(HandleServerAttributes, HandleError);

        void HandleServerAttributes(Dictionary<string, object?> serverAttributes)
        {
            foreach (var (name, value) in serverAttributes)
            {
                if (!attributes.ContainsKey(name))
                {
                    // Overwrites an existing value, because callers may use the same dictionary for several requests.
                    attributes[CustomAttributePrefix + name] = value;
                }
            }

            onCompleted();
        }

        void HandleError()
        {
            logger.Error(
                $"Could not get server attributes response data from server. Will try {OperationDescription} without server attributes.");
            onCompleted();
        }
    }
}
