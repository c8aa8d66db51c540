using Nexo;
using Outside.Social;
using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Somebody on the social network.</summary>
public class FBUser
{
    public string? Name { get; set; }

    public string? Id { get; set; }

    /// <summary>All that the network has told of him, as JSON.</summary>
    public string? RawData { get; set; }

    /// <summary>Whether this is the player.</summary>
    public bool IsSelf() => Id == ServiceLocator.Instance.GetService<IFacebookService>().GetUserId();

    /// <summary>Written as the network itself would tell it of those who are followed.</summary>
    internal static FBUser Of(SocialProfile profile) => new()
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
