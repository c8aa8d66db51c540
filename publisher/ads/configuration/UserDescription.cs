namespace Quenza.Ads;

/// <summary>Adds the player's accounts and targeting parameters to a request.</summary>
internal static class UserDescription
{
    public static void AddTo(IDictionary<string, object?> context, UserContext user)
    {
        AddKnown("alternateUserId.appNetworkUserId", user.AppNetworkUserId);
        AddKnown("alternateUserId.playerId", user.OwnPlayerId);
        AddKnown("alternateUserId.qLiveId", user.QLiveId);
        AddKnown("alternateUserToken.qliveToken", user.QLiveToken);
        AddKnown("alternateUserId.facebookId", user.FacebookId);
        AddKnown("alternateUserToken.facebookToken", user.FacebookToken);
        AddKnown("alternateUserId.kbxId", user.KbxId);
        AddKnown("alternateUserToken.kbxToken", user.KbxToken);
        if (user.OptionalFeatures != null)
        {
            context["appClient.optionalFeatures"] = user.OptionalFeatures;
        }

        var authInfo = user.GetUserAuthInfo();
        var isComplete =
            !string.IsNullOrWhiteSpace(authInfo.snId) && !string.IsNullOrWhiteSpace(authInfo.snQid) && !string.IsNullOrWhiteSpace(authInfo.SnAuthToken);
        if (isComplete)
        {
            context["user.authInfo"] = $"{authInfo.snId}:{authInfo.snQid}:{authInfo.SnAuthToken}";
        }

        foreach (var (key, value) in user.TargetingParameters.Values)
        {
            context[key] = value;
        }

        context["appClient.rewardEnabled"] = user.RewardEnabled;

        void AddKnown(string key, string? value)
        {
            if (!string.IsNullOrWhiteSpace(value))
            {
                context[key] = value;
            }
        }
    }
}
