using System.Globalization;
using Nexo;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Services.Qdk;

namespace Vrelworks.Framework.Services.QWebStore;

/// <content>Who the player is: to the web store, and in its currency.</content>
public sealed partial class QWebStoreServiceInternal
{
    /// <summary>A login that hangs must not hold back the next visit, nor the player's gifts.</summary>
    private static readonly TimeSpan LongestTokenStep = TimeSpan.FromSeconds(30);

    private PlayerData? _playerDataCache;
    private string? _qid;
    private string? _cloudQid;
    private string _korvaneId = "";

    public void SetCloudQid(string? cloudQid) => _cloudQid = cloudQid;

    /// <summary>Reads the studio's id of the player again.</summary>
    public void SetKorvaneId() => _korvaneId = _userService!.GetUserId();

    /// <summary>The web store is told who plays now, not who played before him.</summary>
    private void FollowPlayer(object? sender, QidChangedEventArgs change) => _qid = change.NewValue;

    private LocalizationInfo FetchLocalizationInfo() =>
        new PurchasePlace(new CountryCodeProvider(), logger).Find(GetPlayerData().StoreIso3CurrencyCode);

    /// <summary>What is known of the player, alike for all steps of one visit.</summary>
    private PlayerData GetPlayerData() => _playerDataCache ??= _playerDataProvider!.GetPlayerData();

    private async Task<WebstoreUrlParam> GetQJwtTokenAndQidAsync()
    {
        try
        {
            return await FetchQJwtTokenAndQid().WaitAsync(LongestTokenStep, Clock.Source);
        }
        catch (TimeoutException)
        {
            return new WebstoreUrlParam(_qid, null);
        }
    }

    /// <summary>The web store has to know the player before he comes with his token.</summary>
    private async Task<WebstoreUrlParam> FetchQJwtTokenAndQid()
    {
        if (string.IsNullOrEmpty(_qid))
        {
            _qid = await _qidService!.GetAsync();
        }

        var studioToken = await _qh4ProxyService!.GetVJwtTokenAsync();
        if (studioToken == null || string.IsNullOrEmpty(_qid))
        {
            return new WebstoreUrlParam(_qid, null);
        }

        await PostUserDataTemporary(_qid, studioToken);
        return new WebstoreUrlParam(_qid, await _qh4ProxyService.GetQJwtTokenAsync());
    }

    private Task PostUserDataTemporary(string qid, VJwtToken studioToken)
    {
        var end = new TaskCompletionSource();
        PostUserDataTemporary(
            qid,
            studioToken,
            _ =>
            {
                logger.Debug("Data sending to Temporary Storage result in success.");
                end.SetResult();
            },
            error =>
            {
                logger.Error("Data couldn't send to Temporary Storage. Error Info: " + error.ErrorMessage);
                end.SetException(new URApiException(error));
            });
        return end.Task;
    }

    private void PostUserDataTemporary(string qid, VJwtToken studioToken, Action<string> onSuccess, Action<URApiError> onError)
    {
        var player = GetPlayerData();
        var wallet = player.VirtualCurrencies.Select(static currency =>
            new WalletItem(currency.Name, currency.Quantity.ToString(CultureInfo.InvariantCulture), currency.LocalizedName));
        var user = new UserData(qid, _korvaneId, player.PlayerName, [.. wallet], _cloudQid ?? "");
        var data = new TemporaryUserData(user, new ClientData(), VQH4CommonConsts.VApi.DefaultTargets);
        Post<VPostTemporaryUserDataRequest, VTemporaryUserResponse, TemporaryUserData>(
            data, response => onSuccess($"{response.StatusCode}"), onError, token: studioToken);
    }

    private readonly record struct WebstoreUrlParam(string? Qid, QJwtToken? QToken);
}
