namespace Quenza.Authentication;

/// <summary>The application's login channels, in the order they are tried.</summary>
public sealed class LoginChannels : List<LoginChannelBase>
{
    public LoginChannels()
    {
    }

    public LoginChannels(IEnumerable<LoginChannelBase> channels)
        : base(channels)
    {
    }
}
