using System.Globalization;
using Nexo;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Pallix;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Qdk;
using static Vrelworks.Framework.Services.QuenzaPallix.QuenzaPallixAdapterConsts;

namespace Vrelworks.Framework.Services.QuenzaPallix;

/// <summary>Requests experiment variants through the publisher's SDK, after signing the player in.</summary>
public class QdkPallixAdapter : IQuenzaPallixAdapter
{
    private readonly Logger _logger = Logger.Factory.Create<QdkPallixAdapter>();
    private readonly IQdkService _qdkService;
    private readonly string _environmentName;
    private readonly PallixEnvironment _pallixEnvironment;

    public QdkPallixAdapter(IQdkService qdkService, string? environmentOverride)
    {
        _qdkService = qdkService ?? throw new ArgumentNullException(nameof(qdkService));
        _environmentName = QuenzaPallixUtils.SelectEnvironment(environmentOverride);
        _pallixEnvironment = _environmentName switch
        {
            EnvironmentName.Staging => PallixEnvironment.Staging,
            EnvironmentName.Development => PallixEnvironment.Development,
            _ => PallixEnvironment.Production,
        };
    }

    public string GetCurrentEnvironment() => _environmentName;

    public void GetAssignments(
        string id,
        string qid,
        PallixGetAssignmentsRequest request,
        InternalPallixGetAssignmentsSuccessHandler successHandler,
        InternalPallixGetAssignmentsErrorHandler errorHandler) => _ = FetchAndReport(id, qid, request, successHandler, errorHandler);

    private static PallixAssignmentsData ConvertAssignment(string experiment, PallixAssignmentResult result) => new()
    {
        experiment = result.Experiment ?? experiment,
        variant = result.Variant,
        variables = result.Variables == null ? null : PallixAssignmentsVariables.Read(result.Variables),
        payLoad = result.Payload,
        error = result.IsSuccessful ? null : new PallixAssignmentsError { code = $"{result.ErrorValue}", message = result.ErrorInfo?.Message },
    };

    /// <summary>Converts the attributes to strings. Attributes without a value are omitted.</summary>
    private static Dictionary<string, string> ConvertAttributes(Dictionary<string, object?>? attributes) => (attributes ?? [])
        .Where(static attribute => attribute.Value != null)
        .ToDictionary(static attribute => attribute.Key, static attribute => Convert.ToString(attribute.Value, CultureInfo.InvariantCulture)!);

    private async Task FetchAndReport(
        string id,
        string qid,
        PallixGetAssignmentsRequest request,
        InternalPallixGetAssignmentsSuccessHandler successHandler,
        InternalPallixGetAssignmentsErrorHandler errorHandler)
    {
        // Makes sure that no handler is called before GetAssignments has returned.
        await Task.Yield();
        PallixGetAssignmentsResponse? response = null;
        try
        {
            response = await FetchAssignments(qid, request);
        }
        catch (Exception e)
        {
            _logger.Warn("Assignments fetching has failed due to internal error. Please check the logs.", e);
        }

        if (response == null)
        {
            SafeInvoker.Run(() => errorHandler(id, PallixErrorResponse.Create(RejectReason.Unknown), rawResponse: null));
        }
        else
        {
            SafeInvoker.Run(() => successHandler(id, response, rawResponse: null));
        }
    }

    private async Task<PallixGetAssignmentsResponse?> FetchAssignments(string qid, PallixGetAssignmentsRequest request)
    {
        var isLoggedIn = (await _qdkService.Login()).IsSuccessful;
        _logger.Debug("Qdk Service is logged in?: {0}", isLoggedIn);
        if (!isLoggedIn)
        {
            _logger.Error("QdkService is not logged into services. Therefore cannot get the assignments.");
            return null;
        }

        request.assignments ??= [];
        var experiments = request.assignments
            .Select(static assignment => assignment?.GetValueOrDefault("experiment")?.ToString())
            .OfType<string>();

        Qid? playerQid = string.IsNullOrEmpty(qid) ? null : new Qid(long.Parse(qid, CultureInfo.InvariantCulture));

        // A session already identifies the player, and the publisher rejects requests that contain the player's ID as well.
        var hasSession = _qdkService.Qdk!.Get<ServiceClientBase>().HasUserAuth;
        var explicitQid = hasSession ? null : playerQid;

        var result = await _qdkService.Qdk!.Get<PallixServiceBase>().Assignments(
            [.. experiments], ConvertAttributes(request.attributes), explicitQid, _pallixEnvironment, request.includeGamewideExperiments);
        if (!result.IsSuccessful)
        {
            _logger.Warn("Assignments fetching has failed: {0}", result.ErrorValue);
            return null;
        }

        _logger.Debug("Assignments has been successfully fetched.");
        return new PallixGetAssignmentsResponse
        {
            data = [.. result.Assignments!.Select(static assignment => ConvertAssignment(assignment.Key, assignment.Value))],
        };
    }
}
