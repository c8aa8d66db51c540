namespace Vrelworks.Framework.Services.Qdk;

/// <summary>
/// Lets a game change the configuration of the publisher's SDK before it is built. The game puts an implementation into the settings.
/// </summary>
public interface IQdkConfigurationCallback
{
    void Configure(Quenza.Core.Qdk.Builder builder);
}
