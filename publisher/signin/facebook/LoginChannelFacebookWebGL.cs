namespace Quenza.Authentication.Facebook;

/// <summary>The Facebook login channel for applications that run in a browser.</summary>
public class LoginChannelFacebookWebGL(FacebookWrapperBase? facebook, LoginChannelFacebookSettings? settings)
    : LoginChannelFacebook(facebook, settings);
