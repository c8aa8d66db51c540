namespace Quenza.Authentication.Facebook;

/// <summary>Signing in with Facebook in a browser. It is for hosts that are built for one.</summary>
public class LoginChannelFacebookWebGL(FacebookWrapperBase? facebook, LoginChannelFacebookSettings? settings)
    : LoginChannelFacebook(facebook, settings);
