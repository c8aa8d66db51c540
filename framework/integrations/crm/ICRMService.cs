using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>
/// Redeems codes and gifts, and fetches the studio's data about the player. Each operation calls exactly one of its callbacks.
/// </summary>
/// <remarks>
/// The backend only returns what the player is entitled to. The game grants the items, and an operation succeeds only if they were granted.
/// </remarks>
public interface ICRMService : IService
{
    void RedeemPromoCode(string codeToRedeem, Action successCallback, Action errorCallback);

    /// <param name="errorCallback">
    /// Called with an error code, which is one of <see cref="CRMServiceConsts.ErrorCodes"/> if the backend has rejected the code.
    /// </param>
    /// <param name="sourceType">One of <see cref="CRMServiceConsts.SourceType"/>.</param>
    void ClaimPromoCode(string code, Action successCallback, Action<int> errorCallback, string sourceType);

    /// <summary>Fetches the player's pending gifts and grants them.</summary>
    void RedeemGift(Action successCallback, Action errorCallback, List<string> sourceTypes);

    /// <summary>Confirms to the backend that the player has received the given gifts. Until then, the backend returns them again.</summary>
    void ValidateRedeemGift(string[] giftIds);

    void GetServerUserAttributes(Action<Dictionary<string, object?>> successCallback, Action errorCallback);

    /// <summary>
    /// Sets whether requests for experiment variants and offers include the attributes that the backend stores about the player.
    /// </summary>
    void SetUserAttributesEnabled(bool enabled);

    bool IsUserAttributesEnabled();
}

/// <summary>Implemented by the game to grant the contents of a redeemed code.</summary>
public interface ICRMServiceRedeemCode
{
    string GetProductType();

    /// <summary>Grants the contents of the code, and returns whether this succeeded.</summary>
    bool CompleteRedeem(RedeemedCodeData redeemedCodeData);
}

/// <summary>Implemented by the game to grant gifts.</summary>
public interface ICRMServiceRedeemGift
{
    /// <summary>Grants the gifts, and returns whether this succeeded.</summary>
    bool CompleteRedeem(List<RedeemGiftData> redeemedGifts);
}
