namespace Quenza.Ads;

/// <summary>Adds the player's accounts and targeting parameters to a request.</summary>
internal static class UserDescription
{
    public static void AddTo(IDictionary<string, object?> requestContext, UserContext userContext)
    {
        AddIfKnown("alternateUserId.appNetworkUserId", userContext.AppNetworkUserId);
        AddIfKnown("alternateUserId.playerId", userContext.AssignedPlayerId);
        AddIfKnown("alternateUserId.qLiveId", userContext.QLiveId);
        AddIfKnown("alternateUserToken.qliveToken", userContext.QLiveToken);
        AddIfKnown("alternateUserId.facebookId", userContext.FacebookId);
        AddIfKnown("alternateUserToken.facebookToken", userContext.FacebookToken);
        AddIfKnown("alternateUserId.kbxId", userContext.KbxId);
        AddIfKnown("alternateUserToken.kbxToken", userContext.KbxToken);
        if (userContext.OptionalFeatures != null)
        {
            requestContext["appClient.optionalFeatures"] = userContext.OptionalFeatures;
        }

        var authInfo = userContext.GetUserAuthInfo();
        var isAuthInfoComplete = !string.IsNullOrWhiteSpace(authInfo.snId)
            && !string.IsNullOrWhiteSpace(authInfo.snQid)
            && !string.IsNullOrWhiteSpace(authInfo.SnAuthToken);
        if (isAuthInfoComplete)
        {
            requestContext["user.authInfo"] = $"{authInfo.snId}:{authInfo.snQid}:{authInfo.SnAuthToken}";
        }

        foreach (var (key, value) in userContext.TargetingParameters.Values)
        {
            requestContext[key] = value;
        }

        requestContext["appClient.rewardEnabled"] = userContext.RewardEnabled;

        void AddIfKnown(string key, string? value)
        {
            if (!string.IsNullOrWhiteSpace(value))
            {
                requestContext[key] = value;
            }
        }
    }
}
