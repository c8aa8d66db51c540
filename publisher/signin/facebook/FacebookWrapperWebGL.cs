namespace Quenza.Authentication.Facebook;

/// <summary>The Facebook SDK in a browser. For applications built for browsers.</summary>
public class FacebookWrapperWebGL : FacebookWrapper;
