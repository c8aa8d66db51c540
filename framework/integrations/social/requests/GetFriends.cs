using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Loads the friends of the player who also play the game. The constructor starts the request.</summary>
public class GetFriends
{
    private static readonly Logger Logger = Logger.Factory.Create<GetFriends>();

    public GetFriends(bool limitedLogin, Action<FBUser[]>? success, Action<string>? failure)
    {
        if (limitedLogin)
        {
            Logger.Error("An error occurred while fetching friends: {0}", FacebookServiceConsts.LimitedLoginApiRestrictionError);
            failure?.Invoke(FacebookServiceConsts.LimitedLoginApiRestrictionError);
            return;
        }

        GraphRequests.GetList<GraphPerson, FBUser>("me/friends", static person => person.ToUser(), success, failure);
    }
}
