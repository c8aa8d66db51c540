using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.CRM;

/// <summary>
/// Codes, gifts and what the studio knows of the player. The backend only says what the player is owed; the game hands it out and so decides
/// whether it is redeemed. Each operation ends in exactly one of its callbacks.
/// </summary>
public interface ICRMService : IService
{
    void RedeemPromoCode(string codeToRedeem, Action successCallback, Action errorCallback);

    /// <param name="errorCallback">Told one of <see cref="CRMServiceConsts.ErrorCodes"/>.</param>
    /// <param name="sourceType">One of <see cref="CRMServiceConsts.SourceType"/>.</param>
    void ClaimPromoCode(string code, Action successCallback, Action<int> errorCallback, string sourceType);

    /// <summary>Collects the gifts that wait for the player.</summary>
    void RedeemGift(Action successCallback, Action errorCallback, List<string> sourceTypes);

    /// <summary>Tells the backend that the player has these gifts. Until then it hands them out again.</summary>
    void ValidateRedeemGift(string[] ids);

    void GetServerUserAttributes(Action<Dictionary<string, object?>> successCallback, Action errorCallback);

    /// <summary>Says whether questions about assignments and offers tell the backend's attributes of the player.</summary>
    void SetUserAttributesEnabled(bool enabled);

    bool IsUserAttributesEnabled();
}

/// <summary>The game's way to hand out what a code is good for.</summary>
public interface ICRMServiceRedeemCode
{
    string GetProductType();

    /// <summary>Whether the player has got it.</summary>
    bool CompleteRedeem(RedeemedCodeData redeemedCodeData);
}

/// <summary>The game's way to hand out gifts.</summary>
public interface ICRMServiceRedeemGift
{
    /// <summary>Whether the player has got them.</summary>
    bool CompleteRedeem(List<RedeemGiftData> redeemedGifts);
}
