using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Facebook;

/// <summary>The social network with its scores and pictures.</summary>
public interface IFacebookService : IService, IFacebook, IFacebookScores, IFacebookPictures;

/// <summary>Something that works on top of the social network.</summary>
public interface IFacebookApiPlugin
{
    IFacebookService Service { get; }
}
