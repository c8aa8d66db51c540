using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>Connects the game to the social network, including its scores and profile pictures.</summary>
public interface IFacebookService : IService, IFacebook, IFacebookScores, IFacebookPictures;

/// <summary>A feature that is built on the social network, such as scores or profile pictures.</summary>
public interface IFacebookApiPlugin
{
    IFacebookService Service { get; }
}
