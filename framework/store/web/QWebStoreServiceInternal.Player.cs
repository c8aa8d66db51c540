using System.Globalization;
using Nexo;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.QWebStore;

/// <content>Provides the player's identity, country and currency to the web store.</content>
public sealed partial class QWebStoreServiceInternal
{
    /// <summary>
    /// How long to wait for the player's token. Without this limit, a login that hangs would block later visits to the web store and the
    /// player's gifts.
    /// </summary>
    private static readonly TimeSpan TokenTimeout = TimeSpan.FromSeconds(30);

    private PlayerData? _playerDataCache;
    private string? _qid;
    private string? _cloudQid;
    private string _korvaneId = "";

    public void SetCloudQid(string? cloudQid) => _cloudQid = cloudQid;

    /// <summary>Sets the player's studio ID to the one that the user service provides.</summary>
    public void SetKorvaneId() => _korvaneId = _userService!.GetUserId();

    /// <summary>Updates the ID when the player changes, so that the web store does not receive the previous player's ID.</summary>
    private void HandleQidChanged(object? sender, QidChangedEventArgs change) => _qid = change.NewValue;

    private LocalizationInfo FetchLocalizationInfo() =>
        new LocalizationResolver(new CountryCodeProvider(), logger).Resolve(GetPlayerData().StoreIso3CurrencyCode);

    /// <summary>Returns the player's data, which is cached so that all steps of a visit use the same values.</summary>
    private PlayerData GetPlayerData() => _playerDataCache ??= _playerDataProvider!.GetPlayerData();

    private async Task<WebstoreUrlParam> GetQJwtTokenAndQidAsync()
    {
        try
        {
            return await SendPlayerDataAndFetchToken().WaitAsync(TokenTimeout, Clock.Source);
        }
        catch (TimeoutException)
        {
            return new WebstoreUrlParam(_qid, QToken: null);
        }
    }

    /// <summary>
    /// Sends the player's data to the web store and returns the token for the visit. The store needs the data before it opens.
    /// </summary>
    private async Task<WebstoreUrlParam> SendPlayerDataAndFetchToken()
    {
        if (string.IsNullOrEmpty(_qid))
        {
            _qid = await _qidService!.GetAsync();
        }

        var studioToken = await _qh4ProxyService!.GetVJwtTokenAsync();
        if (studioToken == null || string.IsNullOrEmpty(_qid))
        {
            return new WebstoreUrlParam(_qid, QToken: null);
        }

        await SendPlayerData(_qid, studioToken);
        return new WebstoreUrlParam(_qid, await _qh4ProxyService.GetQJwtTokenAsync());
    }

    private Task SendPlayerData(string qid, VJwtToken studioToken)
    {
        var completion = new TaskCompletionSource();
        PostUserDataTemporary(
            qid,
            studioToken,
            _ =>
            {
                logger.Debug("Data sending to Temporary Storage result in success.");
                completion.SetResult();
            },
            error =>
            {
                logger.Error("Data couldn't send to Temporary Storage. Error Info: " + error.ErrorMessage);
                completion.SetException(new URApiException(error));
            });
        return completion.Task;
    }

    private void PostUserDataTemporary(string qid, VJwtToken studioToken, Action<string> onSuccess, Action<URApiError> onError)
    {
        var player = GetPlayerData();
        var wallet = player.VirtualCurrencies.Select(static currency =>
            new WalletItem(currency.Name, currency.Quantity.ToString(CultureInfo.InvariantCulture), currency.LocalizedName));
        var user = new UserData(qid, _korvaneId, player.PlayerName, [.. wallet], _cloudQid ?? "");
        var temporaryUserData = new TemporaryUserData(user, new ClientData(), VQH4CommonConsts.VApi.DefaultTargets);
        Post<VPostTemporaryUserDataRequest, VTemporaryUserResponse, TemporaryUserData>(
            temporaryUserData, response => onSuccess($"{response.StatusCode}"), onError, token: studioToken);
    }

    private readonly record struct WebstoreUrlParam(string? Qid, QJwtToken? QToken);
}
