using System.Security.Cryptography;

namespace Backend;

/// <summary>
/// The web services of the studio and the publisher, with their state. Can be used from any thread. Requests are processed one at a time.
/// </summary>
public sealed partial class BackendState : IDisposable
{
    /// <summary>
    /// The ID that developers use for records that apply to all players. For example, the record "location/here" contains the location that
    /// is reported for every player.
    /// </summary>
    internal const string GlobalRecordId = "here";

    private readonly BackendSettings _settings;
    private readonly ShiftedClock _clock;
    private readonly Database _database;
    private readonly Lazy<Route[]> _routes;
    private readonly EventRetention _eventRetention;

    /// <summary>Runs requests one at a time, so that a locked database blocks only one thread of the thread pool.</summary>
    private readonly TaskFactory _sequentialTaskFactory = new(new ConcurrentExclusiveSchedulerPair().ExclusiveScheduler);

    /// <summary>Creates a backend. This is fast, because the first request opens the database, on a background thread.</summary>
    public BackendState(BackendSettings settings)
        : this(settings, Routes.Create)
    {
    }

    internal BackendState(BackendSettings settings, Func<BackendState, Route[]> createRoutes)
    {
        _settings = settings;
        _clock = new ShiftedClock(settings.Clock);
        _database = new Database(settings.File);
        _eventRetention = new EventRetention(this);
        _routes = new Lazy<Route[]>(() => createRoutes(this));
        Sessions = new Sessions(this);
        Faults = new FaultInjector(this);
    }

    /// <summary>The backend's clock. Developers can change its time by setting <see cref="Now"/>.</summary>
    public TimeProvider Clock => _clock;

    public DateTimeOffset Now
    {
        get => _clock.GetUtcNow();
        set => _clock.Offset += value - Now;
    }

    /// <summary>The sessions of signed-in players.</summary>
    public Sessions Sessions { get; }

    /// <summary>The faults that are currently simulated, such as slow or missing responses.</summary>
    public FaultInjector Faults { get; }

    internal Random Random => _settings.Random;

    internal Database Database => _database;

    internal string Experiments => _settings.Experiments;

    internal string Products => _settings.Products;

    /// <summary>The ID of the app to which the web store returns the player.</summary>
    internal string? DefaultApp => _settings.AppIds.FirstOrDefault();

    internal Func<string, string?> FindPageTexts => _settings.FindPageTexts;

    internal bool HasDeveloperAccess => _settings.HasDeveloperAccess;

    /// <summary>Returns the stored records of one kind, such as "gifts". Each service chooses the names of its kinds.</summary>
    public Records<T> Records<T>(string kind) => new(_database, kind);

    /// <summary>
    /// Returns a secret that the backend shares with its clients, such as "lookup-secret". The secret is used to sign requests and
    /// responses.
    /// </summary>
    public string GetSecret(string name) => _settings.GetSecret(name);

    /// <summary>Returns whether requests from an app are accepted.</summary>
    public bool IsKnownApp(string? appId) => appId != null && _settings.AppIds.Contains(appId);

    /// <summary>Returns a unique ID, token or secret that cannot be guessed.</summary>
    public static string CreateId() => RandomNumberGenerator.GetHexString(16, lowercase: true);

    /// <summary>Returns a random ID for a new player, account or device.</summary>
    internal static long CreateNumericId()
    {
        const long SmallestId = 1_000_000_000;
        const ulong IdCount = 999_000_000_000;
        var randomNumber = BitConverter.ToUInt64(RandomNumberGenerator.GetBytes(sizeof(ulong)));
        return SmallestId + (long)(randomNumber % IdCount);
    }

    /// <summary>Returns a random numeric code for players to type.</summary>
    internal static string CreateNumericCode(int digitCount) => RandomNumberGenerator.GetString("0123456789", digitCount);

    /// <summary>Creates a handler that connects an HTTP client to this backend without a socket.</summary>
    public HttpMessageHandler CreateHandler() => new BackendHandler(this);

    /// <summary>
    /// Processes a request. Its changes are committed before the response is returned. Returns null if the connection must be closed
    /// without a response.
    /// </summary>
    public async Task<Response?> Handle(Request request, CancellationToken cancellationToken)
    {
        if (request.Body.Length > Request.MaximumBodySize)
        {
            return Response.Text($"The body is longer than {Request.MaximumBodySize} bytes.", 413);
        }

        if (Route.Find(_routes.Value, request.Url) is not { } route)
        {
            return Response.Text($"There is no service at {request.Url.Host}{request.Url.AbsolutePath}.", 404);
        }

        Fault? fault;
        try
        {
            // Developers must be able to turn off a fault that affects all requests.
            fault = route.Service is ControlService
                ? null
                : await _sequentialTaskFactory.StartNew(() => Faults.TriggerFirst(request, route.Service), cancellationToken);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            return HandleFailure(request, e);
        }

        // Faults of other kinds change the response below, or are simulated by the service.
        switch (fault?.Kind)
        {
            case FaultKind.Silent:
                // Only the client can end this request, by cancelling it.
                await Task.Delay(Timeout.InfiniteTimeSpan, cancellationToken);
                break;
            case FaultKind.Slow:
                await Task.Delay(TimeSpan.FromSeconds(fault.Seconds), _clock, cancellationToken);
                break;
            case FaultKind.Refusing:
                return fault.CreateResponse();
            case FaultKind.Expired:
                return route.Service.CreateErrorResponse(ServiceException.SessionExpired());
        }

        var response = await _sequentialTaskFactory.StartNew(() => Process(request, route), cancellationToken);
        return fault?.Kind switch
        {
            FaultKind.Broken => response with { Body = response.Body[..(response.Body.Length / 2)] },
            FaultKind.Lost => null,
            _ => response,
        };
    }

    /// <summary>Deletes all data of a player permanently, including remnants in unused parts of the file.</summary>
    public void DeletePlayerData(string owner) => _database.DeletePermanently("owner = ?1", owner);

    /// <summary>Transfers the records that belong to an e-mail address to the player who has verified the address.</summary>
    internal void AssignRecords(string emailAddress, string owner) =>
        _database.Execute("update records set owner = ?2 where owner = ?1", emailAddress, owner);

    /// <summary>Deletes all data permanently.</summary>
    public void DeleteAllData() => _database.DeletePermanently("true");

    public void Dispose() => _database.Dispose();

    /// <summary>Runs the requested operation in a transaction, which is rolled back if the request is rejected or fails.</summary>
    private Response Process(Request request, Route route)
    {
        var receivesOnlyEvents = route.Service.ReceivesOnlyEvents;
        try
        {
            return _database.Transact(
                () =>
                {
                    if (receivesOnlyEvents)
                    {
                        _eventRetention.DeleteExpired();
                    }

                    return route.Service.Handle(request, route.GetRemainingPath(request.Url));
                },
                // Events do not wait for the disk, because losing the latest ones in a power failure is acceptable.
                isDurable: !receivesOnlyEvents);
        }
        catch (ServiceException exception)
        {
            return route.Service.CreateErrorResponse(exception);
        }
        catch (Exception e)
        {
            return HandleFailure(request, e);
        }
    }

    /// <summary>
    /// Returns the response to a request that has failed unexpectedly. Only developers see the details. If the request failed because of a
    /// damaged database, the database is replaced.
    /// </summary>
    private Response HandleFailure(Request request, Exception exception)
    {
        _database.ReplaceIfDamaged(exception);
        var details = HasDeveloperAccess ? $": {exception}" : ".";
        return Response.Text($"{request.Method} {request.Url.AbsolutePath} failed{details}", 500);
    }
}
