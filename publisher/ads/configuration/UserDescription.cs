namespace Quenza.Ads;

/// <summary>Adds the player's accounts and targeting parameters to a request.</summary>
internal static class UserDescription
{
    public static void AddTo(IDictionary<string, object?> context, UserContext user)
    {
        AddIfKnown("alternateUserId.appNetworkUserId", user.AppNetworkUserId);
        AddIfKnown("alternateUserId.playerId", user.AssignedPlayerId);
        AddIfKnown("alternateUserId.qLiveId", user.QLiveId);
        AddIfKnown("alternateUserToken.qliveToken", user.QLiveToken);
        AddIfKnown("alternateUserId.facebookId", user.FacebookId);
        AddIfKnown("alternateUserToken.facebookToken", user.FacebookToken);
        AddIfKnown("alternateUserId.kbxId", user.KbxId);
        AddIfKnown("alternateUserToken.kbxToken", user.KbxToken);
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

        void AddIfKnown(string key, string? value)
        {
            if (!string.IsNullOrWhiteSpace(value))
            {
                context[key] = value;
            }
        }
    }
}
