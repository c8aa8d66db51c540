/*
 * Provides the engine functions that the compliance dialogs need, mostly by passing calls on to
 * Nexo. Initialize reads the canvas sorting order, subscribes to the app's resume event and
 * determines the first language. Each later resume checks the language again and raises
 * OnSystemLanguageChanged if the device language differs from the last one seen.
 */
using Nexo;
using Outside;
using Vrelworks.Framework.Core.PlatformUtils.AppLifeCycle;
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Compliance.UI;
using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.Compliance;

/// <inheritdoc cref="IPlatformLayer"/>
public sealed class NexoPlatformLayer : IPlatformLayer
{
    private readonly Logger _logger = Logger.Factory.Create<NexoPlatformLayer>();
    private short _canvasSortingOrder = short.MaxValue;

    public event EventHandler<LanguageResolveData>? OnSystemLanguageChanged;

    public string AppName => Application.ProductName;

    public LanguageResolveData? Language { get; private set; }

    /// <summary>The language of the device when it was last checked.</summary>
    public string? CurrentNative { get; private set; }

    public void Initialize(Settings context)
    {
        _canvasSortingOrder = ReadSortingOrder(context);
        // Removing the handler first keeps a repeated Initialize from subscribing twice. If it is
        // not attached, the removal does nothing.
        AppLifeCycleManager.OnResume -= HandleLanguageChange;
        AppLifeCycleManager.OnResume += HandleLanguageChange;
        SetSystemLanguage(GetSystemLanguage());
    }

    public IDialogRootViewController? LoadDialogRootView()
    {
        var root = DialogRootViewController.Load();
        root.MainCanvas.SortingOrder = _canvasSortingOrder;
        return root;
    }

    public bool TryLoadTextResource(string path, out string text)
    {
        // Only null counts as missing. An empty text is returned with true.
        var resource = Resources.ReadText(path);
        text = resource ?? "";
        return resource != null;
    }

    public bool IsInternetReachable() => Reachability.IsOnline;

    public void OpenURL(string url) => PlatformServices.Browser.Open(url);

    public void Quit() => GameLoop.RequestQuit();

    /// <summary>Returns the name of the device's language. Traditional and Simplified Chinese have different names.</summary>
    public string GetSystemLanguage()
    {
        // The code "zh" covers both scripts, so a second check picks the name. Localizations are
        // matched by exact name.
        if (Device.Language != "zh")
        {
            return Device.LanguageName;
        }

        return Device.IsTraditionalChinese ? "ChineseTraditional" : "ChineseSimplified";
    }

    private short ReadSortingOrder(Settings context)
    {
        if (!context.ContainsData(ComplianceServiceConsts.Context.Name, ComplianceServiceConsts.Context.KeyUICanvasSortingOrder))
        {
            return short.MaxValue;
        }

        // The type must match exactly: an int 100 would fit into a short but still ends in the
        // error below.
        if (context.GetData(ComplianceServiceConsts.Context.Name, ComplianceServiceConsts.Context.KeyUICanvasSortingOrder) is short order)
        {
            _logger.Debug("Compliance Canvas Sorting Order will be overriden to = {0}", order);
            return order;
        }

        _logger.Error("Context data to override Sorting Order is not in data type short. Using default value.");
        return short.MaxValue;
    }

    private void HandleLanguageChange(object? sender, EventArgs args)
    {
        // Must come before the language is read, so that the check uses the refreshed culture.
        Device.UpdateCulture();
        SetSystemLanguage(GetSystemLanguage());
    }

    private void SetSystemLanguage(string language)
    {
        if (CurrentNative == language)
        {
            return;
        }

        // Must be determined before the next line overwrites CurrentNative.
        var isFirstCheck = CurrentNative == null;
        CurrentNative = language;
        // CurrentNative keeps the real device language even if English is displayed instead, so
        // the next check compares like with like.
        var displayableLanguage = Device.CanDisplayLanguage ? language : LocalizationNames.EN.AsString();
        var isResolved = displayableLanguage.TryGetLocalizationName(out var localizationName);
        Language = new LanguageResolveData(localizationName, isResolved);
        // The first check only sets the starting value. Later, a switch between two languages
        // without texts still raises the event, although both resolve to English with IsResolved
        // false.
        if (!isFirstCheck)
        {
            OnSystemLanguageChanged?.Invoke(null, Language.Value);
        }
    }
}
