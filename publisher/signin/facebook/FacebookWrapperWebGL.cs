namespace Quenza.Authentication.Facebook;

/// <summary>Signs in players with the Facebook SDK for applications that run in a browser.</summary>
public class FacebookWrapperWebGL : FacebookWrapper;
