/*
 * Registers factories for the Facebook wrapper and the login channel, and a decorator that puts
 * this channel into the list of login channels. The channel gets its wrapper from the container,
 * so the wrapper factory in effect decides which implementation it uses. The second class
 * registers another factory for the same wrapper type.
 */
using Quenza.Qdk.Services.Identity;

namespace Quenza.Authentication.Facebook;

/// <summary>Registers Facebook sign-in. The application must register <see cref="LoginChannelFacebookSettings"/>.</summary>
public class QdkDependencyAuthenticationFacebook : Core.Qdk.Dependency<QdkDependencyAuthentication>
{
    public override void Init(Core.Qdk.Builder qdkBuilder)
    {
        qdkBuilder.SetFactory<FacebookWrapperBase>(static _ => new FacebookWrapperNoOp());
        qdkBuilder.SetFactory(static container => new LoginChannelFacebook(
            container.Get<FacebookWrapperBase>(), container.Get<LoginChannelFacebookSettings>()));
        qdkBuilder.AddDecorator<LoginChannels>(static (container, channels) =>
        {
            // AuthenticationFlowContext keys its channels by authentication method with
            // ToDictionary, which throws on a duplicate key.
            if (!channels.Any(static channel => channel.AuthenticationMethod == AuthenticationMethod.Facebook))
            {
                channels.Add(container.Get<LoginChannelFacebook>());
            }

            return channels;
        });
    }
}

/// <summary>Makes Facebook sign-in use this device's Facebook SDK.</summary>
public class QdkDependencyAuthenticationFacebookNexo : Core.Qdk.Dependency<QdkDependencyAuthenticationFacebook>
{
    public override void Init(Core.Qdk.Builder qdkBuilder) => qdkBuilder.SetFactory<FacebookWrapperBase>(static _ => new FacebookWrapper());
}
