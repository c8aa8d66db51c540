using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Facebook;

/// <summary>Registers signing in with Facebook. The host gives the <see cref="LoginChannelFacebookSettings"/>.</summary>
public class QdkDependencyAuthenticationFacebook : Core.Qdk.Dependency<QdkDependencyAuthentication>
{
    public override void Init(Core.Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory<FacebookWrapperBase>(static _ => new FacebookWrapperNoOp());
        qdkBuilder.SetFactory(static container => new LoginChannelFacebook(
            container.Get<FacebookWrapperBase>(), container.Get<LoginChannelFacebookSettings>()));
        qdkBuilder.AddDecorator<LoginChannels>(static (container, channels) =>
        {
            if (!channels.Any(static channel => channel.AuthenticationMethod == AuthenticationMethod.Facebook))
            {
                channels.Add(container.Get<LoginChannelFacebook>());
            }

            return channels;
        });
    }
}

/// <summary>Registers the Facebook of this device with it.</summary>
public class QdkDependencyAuthenticationFacebookNexo : Core.Qdk.Dependency<QdkDependencyAuthenticationFacebook>
{
    public override void Init(Core.Qdk.Builder qdkBuilder) => qdkBuilder.SetFactory<FacebookWrapperBase>(static _ => new FacebookWrapper());
}
