/*
 * Bundles the player, Pallix and mediator contexts into one native object, and carries two consent
 * settings that the whole program shares. The public constructors lead to the private one, which
 * fills the properties and then creates the native handle from them. The setters for passive mode
 * and the Usercentrics version keep a copy here and also write to global state, so the context
 * written last wins until ReapplyConsentSettings restores another one's values.
 */
namespace Quenza.Ads;

/// <summary>Describes the player and the program to the plug-in when a session starts.</summary>
public class QadeContext
{
    private const string NOT_PROVIDED = "NOT_PROVIDED";

    /// <summary>
    /// Leaves both consent settings at their defaults without running their setters, so creating
    /// this context does not touch the shared consent state.
    /// </summary>
    public QadeContext()
        : this(userContext: null, pallixContext: null, new MediatorContext())
    {
    }

    public QadeContext(UserContext? userContext, string? usercentricsSdkVersion, bool cmpPassiveMode)
        : this(userContext, pallixContext: null, usercentricsSdkVersion, new MediatorContext(), cmpPassiveMode)
    {
    }

    public QadeContext(UserContext? userContext, string? usercentricsSdkVersion, MediatorContext? mediatorContext, bool cmpPassiveMode)
        : this(userContext, pallixContext: null, usercentricsSdkVersion, mediatorContext, cmpPassiveMode)
    {
    }

    public QadeContext(UserContext? userContext, PallixContext? pallixContext, MediatorContext? mediatorContext, bool cmpPassiveMode)
        : this(userContext, pallixContext, NOT_PROVIDED, mediatorContext, cmpPassiveMode)
    {
    }

    public QadeContext(
        UserContext? userContext, PallixContext? pallixContext, string? usercentricsSdkVersion, MediatorContext? mediatorContext, bool cmpPassiveMode)
        : this(userContext, pallixContext, mediatorContext)
    {
        // The handle already exists here, because the chained constructor runs first. These two
        // assignments go through the setters and so change the shared consent state as well.
        UsercentricsSdkVersion = usercentricsSdkVersion;
        EnableCmpPassiveMode = cmpPassiveMode;
    }

    private QadeContext(UserContext? userContext, PallixContext? pallixContext, MediatorContext? mediatorContext)
    {
        // A null user is replaced before the native call, which therefore receives a user context
        // in every case, while the other two may be null.
        UserContext = userContext ?? new UserContext();
        PallixContext = pallixContext;
        MediatorContext = mediatorContext;
        Handle = NativeInterface.CreateQadeContext(UserContext, PallixContext, MediatorContext);
    }

    /// <summary>
    /// Created once from the constructor's contexts. Assigning another context to a property later
    /// does not rebuild it.
    /// </summary>
    public NativeHandle Handle { get; }

    /// <summary>Whether another part of the program owns the consent platform.</summary>
    public bool EnableCmpPassiveMode
    {
        get;
        set
        {
            field = value;
            ConsentManager.Instance.EnablePassiveMode = value;
        }
    }

    public string? UsercentricsSdkVersion
    {
        get;
        set
        {
            field = value;
            ConsentManagementReporter.UsercentricsSdkVersion = value;
        }
    }

    public UserContext UserContext { get; set; }

    public PallixContext? PallixContext { get; set; }

    /// <summary>
    /// May be null, in which case AdsRunnerBase skips the request to report denied consent when a
    /// session starts.
    /// </summary>
    public MediatorContext? MediatorContext { get; set; }

    public void SetUserContext(UserContext? userContext) => UserContext = userContext ?? new UserContext();

    /// <summary>Applies the consent settings of this context again, because another context may have overwritten them.</summary>
    internal void ReapplyConsentSettings()
    {
        ConsentManager.Instance.EnablePassiveMode = EnableCmpPassiveMode;
        ConsentManagementReporter.UsercentricsSdkVersion = UsercentricsSdkVersion;
    }
}
