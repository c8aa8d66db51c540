/*
 * Requests experiment variants and records events about them by posting JSON to the experiment
 * service. The shorter overloads of Assignments fill in defaults and lead to the longest one,
 * which checks its arguments, waits for authentication, builds the body and leaves sending and
 * retrying to AssignmentsInternal. LogEvents follows a similar path but neither waits nor retries.
 * Both go through Send, and ExtractPallixResponse turns the outcome into a result object. Failed
 * checks before sending are returned as InternalError instead of being thrown. The fields are set
 * only in the constructor, so calls share no changing state of this class.
 */
using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using JsonObject = System.Collections.Generic.Dictionary<string, object?>;
using StringDictionary = System.Collections.Generic.IReadOnlyDictionary<string, string>;

namespace Quenza.Qdk.Services.Pallix;

/// <summary>Sends requests to the publisher's experiment service through the service client.</summary>
public partial class PallixService : PallixServiceBase
{
    /// <summary>
    /// Successive delays are 2, 4 and 8 seconds, and then 10, because the doubled value of 16 is
    /// capped.
    /// </summary>
    public const double RetryInitialDelaySeconds = 2.0;
    public const int RetryMultiplier = 2;
    public const double RetryMaxDelaySeconds = 10;

    /// <summary>
    /// The client and the settings are assigned together or both stay null, so a non-null client
    /// implies non-null settings.
    /// </summary>
    private readonly ServiceClientBase? _serviceClient;
    private readonly ServicesSettings? _settings;
    private readonly DeviceInfoBase? _deviceInfo;

    /// <summary>Creates the service. If the client or the settings are null, logs an error, and every operation fails.</summary>
    public PallixService(ServiceClientBase? serviceClient, ServicesSettings? settings, DeviceInfoBase? deviceInfo)
    {
        // The non-short-circuiting operator runs both checks, so two missing arguments are both
        // reported.
        if (Preconditions.NotNull(serviceClient, "serviceClient") & Preconditions.NotNull(settings, "settings"))
        {
            _serviceClient = serviceClient;
            _settings = settings;
            _deviceInfo = deviceInfo;
        }
    }

    /// <inheritdoc/>
    public override Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, StringDictionary? attributes, Qid? user = null, string? clientIp = null,
        bool? includeEventPayload = null,
        int maxRetries = 0) =>
        Assignments(
            experiments,
            attributes,
            user,
            PallixEnvironment.Production,
            includeGamewideExperiments: false,
            clientIp,
            includeEventPayload,
            maxRetries);

    /// <inheritdoc/>
    public override Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, StringDictionary? attributes, Qid? user, PallixEnvironment environment,
        bool includeGamewideExperiments,
        string? clientIp = null, bool? includeEventPayload = null, int maxRetries = 0) =>
        Assignments(
            experiments,
            attributes,
            user,
            environment,
            includeGamewideExperiments,
            _settings?.QuenzaAppId,
            snid: null,
            userId: null,
            clientIp,
            includeEventPayload,
            maxRetries);

    /// <inheritdoc/>
    public override async Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, StringDictionary? attributes, Qid? user, PallixEnvironment environment,
        bool includeGamewideExperiments,
        string? appId, Snid? snid, string? userId, string? clientIp = null, bool? includeEventPayload = null, int maxRetries = 0)
    {
        var checks = default(MultiPreconditions);
        checks.CheckForFailure(Preconditions.NotNull(experiments, "experiments"));
        checks.CheckForFailure(Preconditions.NotNull(_serviceClient, "serviceClient"));
        if (!checks.IsSuccessful)
        {
            return CreateFailedAssignments(checks.ErrorMessage);
        }

        // The wait must come before the authentication check, which would otherwise fail for a
        // caller that starts while sign-in is still in progress.
        var isAuthenticated = await WaitForAuthentication().ConfigureAwait(true);
        if (!isAuthenticated)
        {
            return CreateFailedAssignments("The service client was disposed.");
        }

        // The wait shows only that some kind of authentication exists. This check also relates it
        // to the user argument, which must be null if a player is signed in.
        var userCheck = ServicesPreconditions.HasUserOrInternalAuth(_serviceClient, user);
        if (!userCheck)
        {
            return CreateFailedAssignments(userCheck.ErrorMessage);
        }

        // The player ID is fixed here and stays in the body for all attempts. AssignmentsInternal
        // later compares it with the current player.
        var body = new JsonObject
        {
            ["appId"] = appId,
            ["clientId"] = (int)_deviceInfo!.ClientId,
            ["debug"] = false,
            ["qid"] = GetPlayerId(user),
            ["assignments"] = CreateExperimentList(experiments!),
            ["environment"] = PallixEnvironmentToString(environment),
            ["includeGamewideExperiments"] = includeGamewideExperiments,
            ["attributes"] = attributes,
        };
        // These members are left out when they have no value, whereas appId and attributes above
        // are added even if null. Empty strings for userId and clientIp count as no value.
        AddIfNotNull(body, "includeEventPayload", includeEventPayload);
        AddIfNotNull(body, "snId", snid == null ? null : (int)snid.Value);
        AddIfNotNull(body, "userId", userId is "" ? null : userId);
        AddIfNotNull(body, "client-ip", clientIp is "" ? null : clientIp);
        return await AssignmentsInternal(body, user, maxRetries).ConfigureAwait(true);
    }

    /// <inheritdoc/>
    public override Task<LogEventsResult> LogEvents(IEnumerable<PallixEvent?>? events, Qid? user = null, string? clientIp = null) =>
        LogEvents(events, user, PallixEnvironment.Production, clientIp);

    /// <inheritdoc/>
    public override async Task<LogEventsResult> LogEvents(
        IEnumerable<PallixEvent?>? events, Qid? user, PallixEnvironment environment, string? clientIp = null)
    {
        var checks = default(MultiPreconditions);
        checks.CheckForFailure(Preconditions.NotNull(events, "events"));
        checks.CheckForFailure(ServicesPreconditions.HasUserOrInternalAuth(_serviceClient, user));
        if (!checks.IsSuccessful)
        {
            return new LogEventsResult(new ErrorInfo<PallixServiceError>(PallixServiceError.InternalError, checks.ErrorMessage));
        }

        var body = new JsonObject
        {
            ["appId"] = _settings!.QuenzaAppId,
            ["clientId"] = (int)_deviceInfo!.ClientId,
            ["debug"] = false,
            ["qid"] = GetPlayerId(user),
            ["environment"] = PallixEnvironmentToString(environment),
            ["events"] = CreateEventList(events!),
        };
        AddIfNotNull(body, "client-ip", clientIp is "" ? null : clientIp);
        // There is a single attempt, so a timeout reaches the caller as an error.
        var result = await Send("optimize/v3/events", body).ConfigureAwait(true);
        return ExtractPallixResponse(result, ReadLoggedEvents, static error => new LogEventsResult(error));
    }

    /// <summary>
    /// An undefined value such as (PallixEnvironment)3 gives null, and the environment member of
    /// the body is then null.
    /// </summary>
    private static string? PallixEnvironmentToString(PallixEnvironment environment) => environment switch
    {
        PallixEnvironment.Production => "production",
        PallixEnvironment.Staging => "staging",
        PallixEnvironment.Development => "development",
        _ => null,
    };

    /// <summary>
    /// Null and empty names are dropped without failing the request: "a", "" and null yield one
    /// object for "a". If no valid name remains, the request is sent with an empty list.
    /// </summary>
    private static List<object?> CreateExperimentList(IEnumerable<string?> experiments) =>
    [
        .. experiments
            .Where(static experiment => Preconditions.NotNullOrEmpty(experiment, "!string.IsNullOrEmpty(experiment)"))
            .Select(static experiment => new JsonObject { ["experiment"] = experiment }),
    ];

    private static List<object?> CreateEventList(IEnumerable<PallixEvent?> events) =>
    [
        .. events
            .Where(static pallixEvent => Preconditions.NotNull(pallixEvent, "pallixEvent"))
            .Select(static pallixEvent => new JsonObject
            {
                ["experiment"] = pallixEvent!.Experiment,
                ["type"] = pallixEvent.Type == PallixEventType.View ? "view" : "result",
                ["eventPayload"] = pallixEvent.Payload,
                ["attributes"] = pallixEvent.Attributes,
            }),
    ];

    private static void AddIfNotNull(JsonObject body, string name, object? value)
    {
        if (value != null)
        {
            body[name] = value;
        }
    }

    private static AssignmentsResult CreateFailedAssignments(string? message) =>
        new(new ErrorInfo<PallixServiceError>(PallixServiceError.InternalError, message));

    /// <summary>
    /// An explicit user takes precedence over the signed-in player. The result is null if there is
    /// neither.
    /// </summary>
    private string? GetPlayerId(Qid? user) => (user ?? _serviceClient!.Session?.Qid)?.ToString();

    /// <summary>Waits until the client can send authenticated requests. Returns false if the client is disposed first.</summary>
    private async Task<bool> WaitForAuthentication()
    {
        if (_serviceClient!.HasUserAuth || _serviceClient.HasInternalAuth)
        {
            return true;
        }

        var playerReady = _serviceClient.WaitForReady();
        // A null task is treated as a disposed client, so there is nothing to wait for.
        if (playerReady == null)
        {
            return false;
        }

        var applicationReady = _serviceClient.WaitForReadyInternalAuth();
        if (applicationReady == null)
        {
            return false;
        }

        // Either kind of authentication is enough, so the first task to finish decides. WhenAny
        // does not throw if that task failed or was cancelled, which is why its state is checked.
        var firstTask = await Task.WhenAny(playerReady, applicationReady).ConfigureAwait(true);
        return firstTask.IsCompletedSuccessfully;
    }

    /// <summary>
    /// Requests the variants. Retries after a timeout, with increasing delays, for as long as the same player is signed in.
    /// </summary>
    private async Task<AssignmentsResult> AssignmentsInternal(JsonObject body, Qid? user, int maxRetries)
    {
        var delaySeconds = RetryInitialDelaySeconds;
        // The count excludes the first attempt: maxRetries 2 allows three requests with pauses of
        // 2 and 4 seconds, while 0 or a negative number allows one.
        for (var retry = 0; ; retry++)
        {
            var result = await Send("optimize/v3/assignments", body).ConfigureAwait(true);
            var isTimeout = !result.PeekSuccessful && result.ErrorInfo?.Error?.ErrorType == TransportError.Timeout;
            if (!isTimeout || retry >= maxRetries)
            {
                return ExtractPallixResponse(result, ReadAssignments, static error => new AssignmentsResult(error));
            }

            await TaskUtil.Delay(TimeSpan.FromSeconds(delaySeconds), _settings!.ThreadDispatcher).ConfigureAwait(true);
            delaySeconds = Math.Min(delaySeconds * RetryMultiplier, RetryMaxDelaySeconds);

            // The player may have changed or signed out during the delay, and the body still names
            // the earlier one. Equals compares the text of the IDs, whereas == on an object
            // operand would compare references.
            var userCheck = ServicesPreconditions.HasUserOrInternalAuth(_serviceClient, user);
            if (!userCheck || !Equals(body["qid"], GetPlayerId(user)))
            {
                return CreateFailedAssignments(userCheck.ErrorMessage ?? "Another player has signed in.");
            }
        }
    }

    /// <summary>
    /// Both operations post through here. AssignmentsInternal passes the same body again on a
    /// retry, so this method must leave it unchanged.
    /// </summary>
    private Task<ServiceClientResult<JsonObject>> Send(string path, JsonObject body) =>
        _serviceClient!.RequestJson(path, WebMethod.Post, body).CallbackDisposeRequestOnSuccess();
}
