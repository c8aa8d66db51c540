using System.Security.Cryptography;

namespace Backend;

/// <summary>The web services of studio and publisher as one small world with a memory. Any thread may ask; requests are worked off one by one.</summary>
public sealed partial class BackendState : IDisposable
{
    private readonly BackendSettings _settings;
    private readonly ShiftedClock _clock;
    private readonly Database _database;
    private readonly Lazy<Route[]> _routes;
    private readonly EventRetention _eventRetention;

    /// <summary>Works off one after the other, so that only one thread waits while another program holds the memory.</summary>
    private readonly TaskFactory _line = new(new ConcurrentExclusiveSchedulerPair().ExclusiveScheduler);

    /// <summary>Costs nothing: the first request opens the memory, on its own thread.</summary>
    public BackendState(BackendSettings settings)
        : this(settings, Routes.Of)
    {
    }

    internal BackendState(BackendSettings settings, Func<BackendState, Route[]> routes)
    {
        _settings = settings;
        _clock = new ShiftedClock(settings.Clock);
        _database = new Database(settings.File);
        _eventRetention = new EventRetention(this);
        _routes = new Lazy<Route[]>(() => routes(this));
        Sessions = new Sessions(this);
        Faults = new FaultList(this);
    }

    /// <summary>The time of this world, which <see cref="Now"/> can set.</summary>
    public TimeProvider Clock => _clock;

    public DateTimeOffset Now
    {
        get => _clock.GetUtcNow();
        set => _clock.Shift += value - Now;
    }

    /// <summary>Who is signed in.</summary>
    public Sessions Sessions { get; }

    /// <summary>How the world misbehaves.</summary>
    public FaultList Faults { get; }

    internal Random Dice => _settings.Random;

    internal Database Database => _database;

    internal string Experiments => _settings.Experiments;

    internal string Products => _settings.Products;

    /// <summary>The app to which players come back from pages.</summary>
    internal string? App => _settings.AppIds.FirstOrDefault();

    internal Func<string, string?> Pages => _settings.Pages;

    internal bool HasControls => _settings.HasControls;

    /// <summary>What one service keeps, under a name of its choice.</summary>
    public Records<T> Records<T>(string kind) => new(_database, kind);

    /// <summary>A secret shared with clients, by its name.</summary>
    public string Secret(string name) => _settings.Secret(name);

    /// <summary>Whether requests of that app are taken.</summary>
    public bool Knows(string? appId) => appId != null && _settings.AppIds.Contains(appId);

    /// <summary>A new id, token or secret that nothing else has and nobody can guess.</summary>
    public static string NewId() => RandomNumberGenerator.GetHexString(16, lowercase: true);

    /// <summary>A new number for a player, an account or a device.</summary>
    internal static long NewNumber() => 1_000_000_000 + (long)(BitConverter.ToUInt64(RandomNumberGenerator.GetBytes(8)) % 999_000_000_000);

    /// <summary>A new code to type.</summary>
    internal static string NewCode(int digits) => RandomNumberGenerator.GetString("0123456789", digits);

    /// <summary>Takes the world's place behind an HTTP client, without a socket.</summary>
    public HttpMessageHandler CreateHandler() => new BackendHandler(this);

    /// <summary>Answers a request once its work is kept. Null when the connection ends without an answer.</summary>
    public async Task<Response?> Handle(Request request, CancellationToken end)
    {
        if (request.Body.Length > Request.LongestBody)
        {
            return Response.Text("The body is too long.", 413);
        }

        if (Route.Find(_routes.Value, request.Address) is not { } route)
        {
            return Response.Text($"Nobody answers at {request.Address.Host}{request.Address.AbsolutePath}.", 404);
        }

        Fault? fault;
        try
        {
            fault = route.Service is ControlService ? null : await _line.StartNew(() => Faults.Meet(request, route.Service), end);
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            return Fail(request, e);
        }

        switch (fault?.Kind)
        {
            case FaultKind.Silent:
                await Task.Delay(Timeout.InfiniteTimeSpan, end);
                break;
            case FaultKind.Slow:
                await Task.Delay(TimeSpan.FromSeconds(fault.Seconds), _clock, end);
                break;
            case FaultKind.Refusing:
                return fault.Refuse();
            case FaultKind.Expired:
                return route.Service.Refuse(ServiceException.Expired());
        }

        var answer = await _line.StartNew(() => Work(request, route), end);
        return fault?.Kind switch
        {
            FaultKind.Broken => answer with { Body = answer.Body[..(answer.Body.Length / 2)] },
            FaultKind.Lost => null,
            _ => answer,
        };
    }

    /// <summary>Removes all that any service keeps about a player, also from the free room of the file.</summary>
    public void Forget(string owner) => _database.DeletePermanently("owner = ?1", owner);

    /// <summary>Gives a player what was kept under his e-mail address while it was nobody's.</summary>
    internal void HandOver(string address, string owner) => _database.Execute("update records set owner = ?2 where owner = ?1", address, owner);

    /// <summary>Begins anew.</summary>
    public void ForgetEverything() => _database.DeletePermanently("true");

    public void Dispose() => _database.Dispose();

    /// <summary>All of it or, when it is refused or fails, nothing.</summary>
    private Response Work(Request request, Route route)
    {
        var isEvent = route.Service.OnlyTakesEvents;
        try
        {
            return _database.Transact(
                () =>
                {
                    if (isEvent)
                    {
                        _eventRetention.DeleteExpired();
                    }

                    return route.Service.Handle(request, route.Rest(request.Address));
                },
                isDurable: !isEvent);
        }
        catch (ServiceException refusal)
        {
            return route.Service.Refuse(refusal);
        }
        catch (Exception e)
        {
            return Fail(request, e);
        }
    }

    private Response Fail(Request request, Exception e) =>
        Response.Text($"{request.Method} {request.Address.AbsolutePath} failed{(HasControls ? $": {e}" : ".")}", 500);
}
