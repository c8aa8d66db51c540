using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.QuenzaPallix;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>Requests the player's assignments from the publisher's experiments, and includes the studio's attributes of the player.</summary>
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

    /// <summary>Why an experiment has no variant for the player: null when it has one.</summary>
    protected (string? Code, bool IsMissing) Check(PallixAssignmentsData? result)
    {
        if (result?.error is { } error)
        {
            logger.Info("Pallix Server Error Code: {0} Message: {1}", error.code, error.message);
            return (error.code, true);
        }

        return (null, string.IsNullOrEmpty(result?.variant) || result.variables == null);
    }

    /// <param name="onResults">Called with the assignments. Not called if the response contains none.</param>
    protected void RequestAssignments(string reqId, PallixGetAssignmentsRequest request, Action<List<PallixAssignmentsData>> onResults, Action onFailure) =>
        AddServerAttributes(request.attributes ??= [], () => _qidService!.Get(
            qid => _pallixAdapter!.GetAssignments(
                reqId,
                qid,
                request,
                (_, response, text) =>
                {
                    logger.Info("<color=#00aa00ff>Pallix success: </color>" + text);
                    if (response.data is { Count: > 0 } results)
                    {
                        onResults(results);
                    }
                },
                (_, _, text) =>
                {
                    logger.Warn("Pallix error, details: {0}", text);
                    onFailure();
                }),
            () =>
            {
                logger.Warn("QID retrieval failed");
                onFailure();
            }));

    private void AddServerAttributes(Dictionary<string, object?> attributes, Action then)
    {
        if (!_crmService!.IsUserAttributesEnabled())
        {
            logger.Info($"Server user attributes is disabled. Will try {OperationDescription} without server attributes.");
            then();
            return;
        }

        _crmService.GetServerUserAttributes(
            found =>
            {
                foreach (var (name, value) in found)
                {
                    if (!attributes.ContainsKey(name))
                    {
                        // The same map may come again, with what was added before.
                        attributes[CustomAttributePrefix + name] = value;
                    }
                }

                then();
            },
            () =>
            {
                logger.Error($"Could not get server attributes response data from server. Will try {OperationDescription} without server attributes.");
                then();
            });
    }
}
