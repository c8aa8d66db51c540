namespace Quenza.Authentication.Facebook;

/// <summary>The login channel for Facebook in a browser. For applications built for browsers.</summary>
public class LoginChannelFacebookWebGL(FacebookWrapperBase? facebook, LoginChannelFacebookSettings? settings)
    : LoginChannelFacebook(facebook, settings);
