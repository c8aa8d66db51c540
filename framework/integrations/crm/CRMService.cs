using Vrelworks.Framework.Core.Exceptions;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.User;
using Context = Vrelworks.Framework.Services.CRM.CRMServiceConsts.Context;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.CRM;

/// <inheritdoc cref="ICRMService"/>
public class CRMService() : AbstractService(new CRMServiceContextDef()), ICRMService
{
    [ServiceDependency(typeof(IUserService))]
    private readonly IUserService? _userService = null;

    private ICRMServiceApiAdapter? _adapter;
    private bool _isServerAttributesEnabled;

    private string UserId => _userService!.GetUserId();

    public void Awake() => _adapter = new VrelCRMServiceApiAdapter(VrelCRMServiceApiAdapter.BackendAdapterData);

    public void Start() => ServiceUtils.LoadDependency<CRMStateListenerService, CRMStateListenerService>();

    public void Destroy()
    {
    }

    public void RedeemPromoCode(string codeToRedeem, Action successCallback, Action errorCallback)
    {
        RequireErrorCallback(errorCallback, nameof(RedeemPromoCode));
        if (successCallback == null || string.IsNullOrEmpty(codeToRedeem))
        {
            errorCallback();
            return;
        }

        _adapter!.RedeemCode(
            new RedeemCodeRequest(UserId, codeToRedeem),
            response =>
            {
                var isGranted = GrantReward(response.code!);
                InvokeCallback(isGranted, successCallback, errorCallback);
            },
            _ => errorCallback(),
            skipValidation: false);
    }

    public void ClaimPromoCode(string code, Action successCallback, Action<int> errorCallback, string sourceType)
    {
        RequireErrorCallback(errorCallback, nameof(ClaimPromoCode));
        if (successCallback == null)
        {
            errorCallback(CRMServiceConsts.ErrorCodes.Unknown);
            return;
        }

        var payload = CreatePayload();
        if (payload == null)
        {
            errorCallback(CRMServiceConsts.ErrorCodes.Unknown);
            return;
        }

        _adapter!.ClaimPromoCode(
            new ClaimPromoCodeRequest(UserId, code, sourceType, payload),
            response =>
            {
                var isGranted = GrantReward([response.gift!]);
                InvokeCallback(isGranted, successCallback, () => errorCallback(CRMServiceConsts.ErrorCodes.Unknown));
            },
            error => errorCallback(error.errorCode),
            skipValidation: false);
    }

    public void RedeemGift(Action successCallback, Action errorCallback, List<string> sourceTypes)
    {
        RequireErrorCallback(errorCallback, nameof(RedeemGift));
        if (successCallback == null)
        {
            errorCallback();
            return;
        }

        Settings.GetInstance().TryGet(Context.Name, Context.KeyMarketingBulkGiftEnabled, out bool isBulkEnabled);
        _adapter!.RedeemGift(
            new RedeemGiftRequest(UserId, sourceTypes, isBulkEnabled),
            response =>
            {
                var isGranted = GrantReward(response.gifts!);
                InvokeCallback(isGranted, successCallback, errorCallback);
            },
            _ => errorCallback(),
            skipValidation: false);
    }

    public void ValidateRedeemGift(string[] giftIds)
    {
        if (giftIds is not { Length: > 0 })
        {
            logger.Error("There is no item to be validated!");
            return;
        }

        _adapter!.ValidateRedeemGift(
            new RedeemGiftValidationRequest(UserId, giftIds),
            _ => logger.Info("Redeemed items are validated"),
            _ => logger.Error("Redeemed items are not validated!"),
            skipValidation: false);
    }

    public void GetServerUserAttributes(Action<Dictionary<string, object?>> successCallback, Action errorCallback)
    {
        RequireErrorCallback(errorCallback, nameof(GetServerUserAttributes));
        if (successCallback == null)
        {
            errorCallback();
            return;
        }

        var payload = CreatePayload();
        if (payload == null)
        {
            errorCallback();
            return;
        }

        _adapter!.GetUserAttributes(
            new GetUserAttributesRequest(UserId, payload),
            response => successCallback(CopyAttributes(response.data)),
            error =>
            {
                logger.Error("Could not get the data from server. Error response: {0}", error.rawResponse);
                errorCallback();
            },
            skipValidation: false);
    }

    public void SetUserAttributesEnabled(bool enabled) => _isServerAttributesEnabled = enabled;

    public bool IsUserAttributesEnabled() => _isServerAttributesEnabled;

    private static void InvokeCallback(bool isSuccessful, Action successCallback, Action errorCallback)
    {
        if (isSuccessful)
        {
            successCallback();
        }
        else
        {
            errorCallback();
        }
    }

    private void RequireErrorCallback(Delegate? errorCallback, string operation)
    {
        if (errorCallback == null)
        {
            throw VXExceptionHelper.CreateException(VXCoreErrors.GenericException, GetType(), [
                $"CRMService.{operation} method cannot be executed! errorCallback cannot be found! [source:{GetType().Name}]",
            ]);
        }
    }

    private bool GrantReward(RedeemedCodeData code)
    {
        return RunGameCallback(GrantCode);

        bool GrantCode()
        {
            if (!Settings.GetInstance().TryGet(
                Context.Name, Context.KeyRedeemCodeImplementations, out IDictionary<string, ICRMServiceRedeemCode>? implementations))
            {
                return false;
            }

            return implementations!.TryGetValue(code.product!, out var implementation) && implementation?.CompleteRedeem(code) == true;
        }
    }

    private bool GrantReward(List<RedeemGiftData> gifts) => RunGameCallback(() =>
        Settings.GetInstance().TryGet(Context.Name, Context.KeyRedeemGiftImplementation, out ICRMServiceRedeemGift? implementation)
        && implementation!.CompleteRedeem(gifts));

    /// <summary>
    /// Runs a game callback that grants a reward, and returns whether it was granted. An exception counts as a failure.
    /// </summary>
    private bool RunGameCallback(Func<bool> callback)
    {
        try
        {
            return callback();
        }
        catch (Exception e)
        {
            logger.Error("The game's callback for a redeemed code or gift failed. The reward was not granted.", e);
            return false;
        }
    }

    /// <summary>Collects the player's current data from the game's callbacks, or returns null if a callback fails.</summary>
    private Dictionary<string, object?>? CreatePayload()
    {
        try
        {
            return Settings.GetInstance().TryGet(Context.Name, Context.KeyPayload, out IDictionary<string, Func<object?>>? valueCallbacks)
                ? valueCallbacks!.ToDictionary(static entry => entry.Key, static entry => entry.Value())
                : [];
        }
        catch (Exception e)
        {
            logger.Error("The game's callbacks for the player's data failed. The request was not sent.", e);
            return null;
        }
    }

    private Dictionary<string, object?> CopyAttributes(Dictionary<string, object?>? data)
    {
        try
        {
            return new Dictionary<string, object?>(data!);
        }
        catch (Exception e)
        {
            logger.Error("Could not parse response data. Error details: {0}", e.Message);
            return [];
        }
    }
}
