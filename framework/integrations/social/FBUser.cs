using Nexo;
using Outside.Social;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>A user of the social network.</summary>
public class FBUser
{
    public string? Name { get; set; }

    public string? Id { get; set; }

    /// <summary>All data that the social network has returned about the user, as JSON.</summary>
    public string? RawData { get; set; }

    /// <summary>Returns whether this user is the player.</summary>
    public bool IsSelf() => Id == ServiceLocator.Instance.GetService<IFacebookService>().GetUserId();

    /// <summary>Creates a user from the profile of a limited login. The raw data has the same format as after a standard login.</summary>
    internal static FBUser FromProfile(SocialProfile profile) => new()
    {
        Id = profile.UserId,
        Name = profile.Name,
        RawData = RecordJson.Write(new
        {
            id = profile.UserId,
            picture = profile.ImageUrl,
            name = profile.Name,
            first_name = profile.FirstName,
            middle_name = profile.MiddleName,
            last_name = profile.LastName,
            email = profile.Email,
        }),
    };
}
