namespace Quenza.Authentication.Facebook;

/// <summary>The Facebook of a browser. It is for hosts that are built for one.</summary>
public class FacebookWrapperWebGL : FacebookWrapper;
