using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;
using Nexo;
using Vrelworks.DataBinding.Core;
using Vrelworks.Orchado;

/// <summary>Replaces the names of UI elements in the lessons' JSON with the elements' positions on the canvas.</summary>
/// <remarks>
/// <c>*[[name]]*</c> is replaced with the position as an object, <c>*[[name]x]*</c> with one coordinate, and <c>*[[name]x+40]*</c> with the
/// result of a calculation. The operators are +, -, * and /. The second operand must be an integer.
/// </remarks>
public static partial class TutorialJsonParser
{
    public const string VECTOR_REGEX = @"(\*\[\[)([a-zA-Z]+)(\]\]\*)";
    public const string VECTOR_FIELD_REGEX = @"(\*\[\[)([a-zA-Z]+)(\])([a-zA-Z])(\]\*)";
    public const string VECTOR_FIELD_WC_REGEX = @"(\*\[\[)([a-zA-Z]+)(\])(\w)(\+|\-|\*|\/)(\d+)(\]\*)";

    // The groups have the same numbers in all three patterns.
    private const int ElementNameGroup = 2;
    private const int CoordinateGroup = 4;
    private const int OperatorGroup = 5;
    private const int OperandGroup = 6;

    /// <summary>
    /// Replaces the names of all registered UI elements with the positions of the elements. Unknown names are left unchanged.
    /// </summary>
    /// <param name="context">Contains the UI elements under the keys "tutorialref.NAME".</param>
    public static string Parse(Context context, string json)
    {
        json = ReplaceVectors(context, json);
        json = ReplaceVectorFields(context, json);
        return ReplaceVectorFieldsWithCalculation(context, json);
    }

    /// <summary>
    /// Replaces the names of unknown UI elements with the centre of the canvas. Otherwise, one wrong name would make all lessons
    /// unreadable.
    /// </summary>
    /// <remarks>Must be called after <see cref="Parse"/>, which replaces the known names.</remarks>
    public static string ReplaceUnknown(string json)
    {
        var center = RecordJson.Write(SimplifiedVector2.Parse(Vector2.Zero));
        json = VectorRegex().Replace(json, match => ReportUnknownElement(match, center));
        json = VectorFieldRegex().Replace(json, static match => ReportUnknownElement(match, "0"));
        return CalculationRegex().Replace(json, static match => ReportUnknownElement(match, "0"));
    }

    private static string ReplaceVectors(Context context, string json) => Replace(
        VectorRegex(), context, json, static (position, _) => RecordJson.Write(SimplifiedVector2.Parse(position)));

    private static string ReplaceVectorFields(Context context, string json) => Replace(
        VectorFieldRegex(), context, json, static (position, match) => FormatNumber(GetCoordinate(position, match)));

    private static string ReplaceVectorFieldsWithCalculation(Context context, string json) => Replace(
        CalculationRegex(), context, json, static (position, match) => FormatNumber(ApplyOperator(GetCoordinate(position, match), match)));

    /// <summary>
    /// Replaces the names of UI elements that match the pattern with the positions of these elements. Names of missing elements are kept.
    /// </summary>
    /// <param name="formatPosition">Converts the position of an element to JSON.</param>
    private static string Replace(Regex pattern, Context context, string json, Func<Vector2, Match, string> formatPosition)
    {
        return pattern.Replace(json, ReplaceMatch);

        string ReplaceMatch(Match match)
        {
            var position = FindPosition(context, match);
            return position == null ? match.Value : formatPosition(position.Value, match);
        }
    }

    [GeneratedRegex(VECTOR_REGEX)]
    private static partial Regex VectorRegex();

    [GeneratedRegex(VECTOR_FIELD_REGEX)]
    private static partial Regex VectorFieldRegex();

    [GeneratedRegex(VECTOR_FIELD_WC_REGEX)]
    private static partial Regex CalculationRegex();

    private static Vector2? FindPosition(Context context, Match match)
    {
        var elementName = match.Groups[ElementNameGroup].Value;
        var element = context.GetValue<SceneObject>($"tutorialref.{elementName}");
        if (element is not { IsAlive: true })
        {
            return null;
        }

        // Rounds away the inaccuracy of the conversion to world coordinates and back.
        var canvas = Main.GetInstance().menuManager.Object.Get<Canvas>()!;
        return Vector2.Round(canvas.WorldToCanvas(element.Position) * 100) / 100;
    }

    private static string ReportUnknownElement(Match match, string replacement)
    {
        EngineConsole.LogError(
            $"The lessons point at '{match.Groups[ElementNameGroup].Value}', but no UI element is registered under that name.");
        return replacement;
    }

    private static float GetCoordinate(Vector2 position, Match match)
    {
        switch (match.Groups[CoordinateGroup].Value)
        {
            case "x":
                return position.X;
            case "y":
                return position.Y;
            default:
                EngineConsole.LogError($"The lessons contain '{match.Value}', which is not a valid coordinate. Use x or y.");
                return 0;
        }
    }

    private static float ApplyOperator(float value, Match match)
    {
        var operand = float.Parse(match.Groups[OperandGroup].ValueSpan, CultureInfo.InvariantCulture);
        return match.Groups[OperatorGroup].Value switch
        {
            "+" => value + operand,
            "-" => value - operand,
            "*" => value * operand,
            _ => operand == 0 ? 0 : value / operand,
        };
    }

    private static string FormatNumber(float number) => number.ToString("G7", CultureInfo.InvariantCulture);
}
