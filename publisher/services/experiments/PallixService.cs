using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.Platform;
using Quenza.Core.Tasks;
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;
using Body = System.Collections.Generic.Dictionary<string, object?>;
using Texts = System.Collections.Generic.IReadOnlyDictionary<string, string>;

namespace Quenza.Qdk.Services.Pallix;

/// <summary>Sends requests to the publisher's experiment service through the service client.</summary>
public partial class PallixService : PallixServiceBase
{
    public const double RetryInitialDelaySeconds = 2.0;
    public const int RetryMultiplier = 2;
    public const double RetryMaxDelaySeconds = 10;

    private readonly ServiceClientBase? _serviceClient;
    private readonly ServicesSettings? _settings;
    private readonly DeviceInfoBase? _deviceInfo;

    public PallixService(ServiceClientBase? serviceClient, ServicesSettings? settings, DeviceInfoBase? deviceInfo)
    {
        if (Preconditions.NotNull(serviceClient, "serviceClient") & Preconditions.NotNull(settings, "settings"))
        {
            (_serviceClient, _settings, _deviceInfo) = (serviceClient, settings, deviceInfo);
        }
    }

    /// <inheritdoc/>
    public override Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, Texts? attributes, Qid? user = null, string? clientIp = null, bool? includeEventPayload = null,
        int maxRetries = 0) =>
        Assignments(experiments, attributes, user, PallixEnvironment.Production, false, clientIp, includeEventPayload, maxRetries);

    /// <inheritdoc/>
    public override Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, Texts? attributes, Qid? user, PallixEnvironment environment, bool includeGamewideExperiments,
        string? clientIp = null, bool? includeEventPayload = null, int maxRetries = 0) =>
        Assignments(
            experiments, attributes, user, environment, includeGamewideExperiments, _settings?.QuenzaAppId, null, null, clientIp,
            includeEventPayload, maxRetries);

    /// <inheritdoc/>
    public override async Task<AssignmentsResult> Assignments(
        IEnumerable<string?>? experiments, Texts? attributes, Qid? user, PallixEnvironment environment, bool includeGamewideExperiments,
        string? appId, Snid? snid, string? userId, string? clientIp = null, bool? includeEventPayload = null, int maxRetries = 0)
    {
        var given = default(MultiPreconditions);
        given.CheckForFailure(Preconditions.NotNull(experiments, "experiments"));
        given.CheckForFailure(Preconditions.NotNull(_serviceClient, "serviceClient"));
        if (!given.IsSuccessful)
        {
            return NoAssignments(given.ErrorMessage);
        }

        if (!await WaitForAuthentication().ConfigureAwait(true))
        {
            return NoAssignments("The service client was disposed.");
        }

        var authenticated = ServicesPreconditions.HasUserOrInternalAuth(_serviceClient, user);
        if (!authenticated)
        {
            return NoAssignments(authenticated.ErrorMessage);
        }

        var body = new Body
        {
            ["appId"] = appId,
            ["clientId"] = (int)_deviceInfo!.ClientId,
            ["debug"] = false,
            ["qid"] = PlayerId(user),
            ["assignments"] = ExperimentsOf(experiments!),
            ["environment"] = PallixEnvironmentToString(environment),
            ["includeGamewideExperiments"] = includeGamewideExperiments,
            ["attributes"] = attributes,
        };
        AddOptional(body, "includeEventPayload", includeEventPayload);
        AddOptional(body, "snId", snid == null ? null : (int)snid.Value);
        AddOptional(body, "userId", userId is "" ? null : userId);
        AddOptional(body, "client-ip", clientIp is "" ? null : clientIp);
        return await AssignmentsInternal(body, user, maxRetries).ConfigureAwait(true);
    }

    /// <inheritdoc/>
    public override Task<LogEventsResult> LogEvents(IEnumerable<PallixEvent?>? events, Qid? user = null, string? clientIp = null) =>
        LogEvents(events, user, PallixEnvironment.Production, clientIp);

    /// <inheritdoc/>
    public override async Task<LogEventsResult> LogEvents(
        IEnumerable<PallixEvent?>? events, Qid? user, PallixEnvironment environment, string? clientIp = null)
    {
        var given = default(MultiPreconditions);
        given.CheckForFailure(Preconditions.NotNull(events, "events"));
        given.CheckForFailure(ServicesPreconditions.HasUserOrInternalAuth(_serviceClient, user));
        if (!given.IsSuccessful)
        {
            return new LogEventsResult(new ErrorInfo<PallixServiceError>(PallixServiceError.InternalError, given.ErrorMessage));
        }

        var body = new Body
        {
            ["appId"] = _settings!.QuenzaAppId,
            ["clientId"] = (int)_deviceInfo!.ClientId,
            ["debug"] = false,
            ["qid"] = PlayerId(user),
            ["environment"] = PallixEnvironmentToString(environment),
            ["events"] = EventsOf(events!),
        };
        AddOptional(body, "client-ip", clientIp is "" ? null : clientIp);
        return ExtractPallixResponse(
            await Send("optimize/v3/events", body).ConfigureAwait(true), ReadLoggedEvents, static error => new LogEventsResult(error));
    }

    private static string? PallixEnvironmentToString(PallixEnvironment environment) => environment switch
    {
        PallixEnvironment.Production => "production",
        PallixEnvironment.Staging => "staging",
        PallixEnvironment.Development => "development",
        _ => null,
    };

    private static List<object?> ExperimentsOf(IEnumerable<string?> experiments) =>
    [
        .. experiments
            .Where(static experiment => Preconditions.NotNullOrEmpty(experiment, "!string.IsNullOrEmpty(experiment)"))
            .Select(static experiment => new Body { ["experiment"] = experiment }),
    ];

    private static List<object?> EventsOf(IEnumerable<PallixEvent?> events) =>
    [
        .. events
            .Where(static pallixEvent => Preconditions.NotNull(pallixEvent, "pallixEvent"))
            .Select(static pallixEvent => new Body
            {
                ["experiment"] = pallixEvent!.Experiment,
                ["type"] = pallixEvent.Type == PallixEventType.View ? "view" : "result",
                ["eventPayload"] = pallixEvent.Payload,
                ["attributes"] = pallixEvent.Attributes,
            }),
    ];

    private static void AddOptional(Body body, string name, object? value)
    {
        if (value != null)
        {
            body[name] = value;
        }
    }

    private static AssignmentsResult NoAssignments(string? message) =>
        new(new ErrorInfo<PallixServiceError>(PallixServiceError.InternalError, message));

    private string? PlayerId(Qid? user) => (user ?? _serviceClient!.Session?.Qid)?.ToString();

    /// <summary>Waits until requests are authenticated. Returns false if the client is disposed first.</summary>
    private async Task<bool> WaitForAuthentication()
    {
        if (_serviceClient!.HasUserAuth || _serviceClient.HasInternalAuth)
        {
            return true;
        }

        if (_serviceClient.WaitForReady() is not { } player || _serviceClient.WaitForReadyInternalAuth() is not { } application)
        {
            return false;
        }

        var first = await Task.WhenAny(player, application).ConfigureAwait(true);
        return first.IsCompletedSuccessfully;
    }

    /// <summary>Requests the variants. Repeats the request after a timeout, with increasing delays, while the same player is signed in.</summary>
    private async Task<AssignmentsResult> AssignmentsInternal(Body body, Qid? user, int maxRetries)
    {
        var delay = RetryInitialDelaySeconds;
        for (var attempt = 0; ; attempt++)
        {
            var content = await Send("optimize/v3/assignments", body).ConfigureAwait(true);
            if (content.PeekSuccessful || content.ErrorInfo?.Error?.ErrorType != TransportError.Timeout || attempt >= maxRetries)
            {
                return ExtractPallixResponse(content, ReadAssignments, static error => new AssignmentsResult(error));
            }

            await TaskUtil.Delay(TimeSpan.FromSeconds(delay), _settings!.ThreadDispatcher).ConfigureAwait(true);
            delay = Math.Min(delay * RetryMultiplier, RetryMaxDelaySeconds);

            var authenticated = ServicesPreconditions.HasUserOrInternalAuth(_serviceClient, user);
            if (!authenticated || !Equals(body["qid"], PlayerId(user)))
            {
                return NoAssignments(authenticated.ErrorMessage ?? "Another player has signed in.");
            }
        }
    }

    private Task<ServiceClientResult<Body>> Send(string path, Body body) =>
        _serviceClient!.RequestJson(path, WebMethod.Post, body).CallbackDisposeRequestOnSuccess();
}
