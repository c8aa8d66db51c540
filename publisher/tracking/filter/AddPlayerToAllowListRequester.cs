using Quenza.Core.ErrorHandling;
using Quenza.Core.Net;
using Quenza.Core.QLogger;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <summary>The server environment in which players are added to the allow list for event tracing.</summary>
public enum AllowListEnvironment
{
    Production = 0,
    Staging = 1,
}

/// <summary>
/// Adds the player to the server's allow list after each sign-in, so that the server traces their events. Must be used on the main thread.
/// </summary>
public sealed class AddPlayerToAllowListRequester : IDisposable
{
    private const string BaseRequestUrl = "https://api-internal.quenza.example/";

    private static readonly TimeSpan DefaultTimeout = TimeSpan.FromSeconds(5);

    private static readonly IReadOnlyDictionary<AllowListEnvironment, string> AddToAllowPlayersUris =
        new Dictionary<AllowListEnvironment, string>
        {
            [AllowListEnvironment.Production] = "diverurizodazuv/addToAllowplayers",
            [AllowListEnvironment.Staging] = "diverurizodazuv-staging/addToAllowplayers",
        };

    private readonly ServiceClientBase? _serviceClient;
    private readonly ServicesSettings? _serviceSettings;
    private readonly AllowListEnvironment _allowListEnvironment = AllowListEnvironment.Staging;
    private bool _disposed;

    public AddPlayerToAllowListRequester(ServiceClientBase? serviceClientBase)
    {
        if (!Preconditions.NotNull(serviceClientBase, nameof(serviceClientBase)))
        {
            return;
        }

        _serviceClient = serviceClientBase!;
        _serviceSettings = new ServicesSettings.Builder(_serviceClient.Settings!)
        {
            QuenzaServiceUrl = BaseRequestUrl,
            AllowCustomServiceUrl = true,
            ServiceTimeoutTimeSpan = DefaultTimeout,
        }.Build();
        _serviceClient.Ready += HandleServiceSessionReady;

        // Ready is not raised for a player who is already signed in. Without this call, no tracking events would be sent until the event is
        // raised again.
        if (_serviceClient.HasUserAuth)
        {
            HandleServiceSessionReady(_serviceClient, EventArgs.Empty);
        }
    }

    /// <summary>
    /// Whether the attempt to add the signed-in player to the server's list of traced players has ended, successfully or not. No tracking
    /// events are sent before then.
    /// </summary>
    public bool IsRequested { get; private set; }

    public void Dispose()
    {
        if (!_disposed && _serviceClient != null)
        {
            _serviceClient.Ready -= HandleServiceSessionReady;
        }

        _disposed = true;
    }

    private async void HandleServiceSessionReady(object? sender, EventArgs args)
    {
        IsRequested = false;
        await AddPlayerToAllowList().ConfigureAwait(true);
        IsRequested = true;
    }

    private async Task AddPlayerToAllowList()
    {
        Log<AddPlayerToAllowListRequester>.Trace("AddPlayerToAllowListRequester.RequestToAddPlayerToAllowPlayers called");
        try
        {
            var player = new Dictionary<string, object?>
            {
                ["qid"] = _serviceClient!.Session!.Qid.ToString(),
                ["gid"] = _serviceSettings!.QuenzaAppId,
            };
            var result = await _serviceClient.SimpleRequestString(
                AddToAllowPlayersUris[_allowListEnvironment],
                WebMethod.Post,
                new Dictionary<string, object?> { ["keys"] = new List<object?> { player } },
                headers: null,
                _serviceSettings).ConfigureAwait(true);
            if (!result.IsSuccessful)
            {
                Log<AddPlayerToAllowListRequester>.Info(
                    "AddPlayerToAllowListRequester ServiceClient.SimpleRequestJson returned unsuccessful!");
            }
        }
        catch (Exception e)
        {
            Log<AddPlayerToAllowListRequester>.Error(
                "AddPlayerToAllowListRequester RequestToAddPlayerToAllowPlayers throws an exception : " + e.Message);
        }
    }
}
